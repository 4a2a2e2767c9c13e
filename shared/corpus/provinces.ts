// The provinces of the law data, and the names of their files on the data host. The names are fixed: 陕西 and 山西 are both
// "shanxi" in plain pinyin, and one would overwrite the other.

export const PROVINCE_SLUGS = {
  北京: 'beijing',
  天津: 'tianjin',
  河北: 'hebei',
  山西: 'shanxi',
  内蒙古: 'neimenggu',
  辽宁: 'liaoning',
  吉林: 'jilin',
  黑龙江: 'heilongjiang',
  上海: 'shanghai',
  江苏: 'jiangsu',
  浙江: 'zhejiang',
  安徽: 'anhui',
  福建: 'fujian',
  江西: 'jiangxi',
  山东: 'shandong',
  河南: 'henan',
  湖北: 'hubei',
  湖南: 'hunan',
  广东: 'guangdong',
  广西: 'guangxi',
  海南: 'hainan',
  重庆: 'chongqing',
  四川: 'sichuan',
  贵州: 'guizhou',
  云南: 'yunnan',
  西藏: 'xizang',
  陕西: 'shaanxi',
  甘肃: 'gansu',
  青海: 'qinghai',
  宁夏: 'ningxia',
  新疆: 'xinjiang',
} as const

/** In the order in which they are listed. */
export const PROVINCES: readonly string[] = Object.keys(PROVINCE_SLUGS)

export const REGION_TITLES_FILE = 'regions/titles.json'

export function regionShardFile(region: string): string {
  return `regions/${regionSlug(region)}.json`
}

export function regionPackFile(region: string): string {
  return `regions/${regionSlug(region)}.pack.json.gz`
}

export function regionSlug(region: string): string {
  const slug = new Map<string, string>(Object.entries(PROVINCE_SLUGS)).get(region)
  if (!slug) throw new Error(`未知省级行政区：${region}，请先把它补进 PROVINCE_SLUGS`)
  return slug
}

const MUNICIPALITIES = ['北京', '天津', '上海', '重庆']
const AUTONOMOUS_REGIONS = new Map([
  ['内蒙古', '内蒙古自治区'],
  ['广西', '广西壮族自治区'],
  ['西藏', '西藏自治区'],
  ['宁夏', '宁夏回族自治区'],
  ['新疆', '新疆维吾尔自治区'],
])

/** The city, prefecture or county whose congress issued a law; empty for the province's own and for an unknown form. */
export function authoritySubRegion(region: string, issuingAuthority = ''): string {
  const place = issuingAuthority.split(/人民代表大会|人大/, 1)[0]?.trim() ?? ''
  const province = AUTONOMOUS_REGIONS.get(region) ?? region + (MUNICIPALITIES.includes(region) ? '市' : '省')
  return place !== province && /[市州县盟]$/.test(place) ? place : ''
}
