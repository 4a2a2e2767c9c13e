// The lawyer's fields of practice, and the laws worth having at hand in each.

import { isCurrentLawStatus } from './lawStatus'

export type PracticeArea = {
  id: string
  name: string
  summary: string
  /** Exact titles, the most important first. */
  coreTitles: readonly string[]
  /** Words in a title that make a law part of the area. */
  keywords: readonly string[]
}

type CatalogEntry = { lawId: string; title: string; status: string }

/** The core laws first, then the others in the catalogue's order. Of several texts of one title the current one counts. */
export function recommendForArea<Entry extends CatalogEntry>(area: PracticeArea, catalog: readonly Entry[]): Entry[] {
  const byTitle = new Map<string, Entry>()
  for (const entry of catalog) {
    const known = byTitle.get(entry.title)
    if (!known || !isCurrentLawStatus(known.status)) byTitle.set(entry.title, entry)
  }
  const core = area.coreTitles.flatMap((title) => byTitle.get(title) ?? [])
  // 买卖 also stands in interpretations on guns and poison.
  const isOthers = (title: string) => area.id !== CRIMINAL && title.includes('刑事')
  const wider = catalog.filter(({ title }) => !isOthers(title) && area.keywords.some((word) => title.includes(word)))
  return [...new Map([...core, ...wider].map((entry) => [entry.lawId, entry])).values()]
}

/** Without the laws that were repealed or replaced. */
export function recommendCurrentForArea<Entry extends CatalogEntry>(
  area: PracticeArea,
  catalog: readonly Entry[],
): Entry[] {
  return recommendForArea(area, catalog).filter(({ status }) => isCurrentLawStatus(status))
}

const CRIMINAL = 'criminal'

export const PRACTICE_AREAS: readonly PracticeArea[] = [
  {
    id: 'civil',
    name: '民商事',
    summary: '民法典及配套解释、民事诉讼与执行',
    coreTitles: [
      '中华人民共和国民法典',
      '中华人民共和国民事诉讼法',
      '最高人民法院关于适用《中华人民共和国民事诉讼法》的解释',
      '最高人民法院关于适用《中华人民共和国民法典》合同编通则若干问题的解释',
      '最高人民法院关于适用《中华人民共和国民法典》有关担保制度的解释',
      '中华人民共和国公司法',
      '最高人民法院关于民事诉讼证据的若干规定',
    ],
    keywords: ['民法典', '合同', '担保', '侵权', '物权', '买卖', '租赁', '民事诉讼', '民事执行', '保证'],
  },
  {
    id: CRIMINAL,
    name: '刑事',
    summary: '刑法与修正案、刑诉及罪名量刑解释',
    coreTitles: [
      '中华人民共和国刑法',
      '中华人民共和国刑事诉讼法',
      '中华人民共和国刑法修正案（十二）',
      '最高人民法院关于适用《中华人民共和国刑事诉讼法》的解释',
    ],
    keywords: ['刑法', '刑事', '犯罪', '量刑', '毒品', '盗窃', '诈骗', '贪污', '贿赂', '黑社会'],
  },
  {
    id: 'labor',
    name: '劳动',
    summary: '劳动法、劳动合同与工伤社保',
    coreTitles: [
      '中华人民共和国劳动法',
      '中华人民共和国劳动合同法',
      '中华人民共和国劳动争议调解仲裁法',
      '中华人民共和国社会保险法',
      '最高人民法院关于审理劳动争议案件适用法律问题的解释（一）',
    ],
    keywords: ['劳动', '工伤', '社会保险', '职业病', '女职工', '工资'],
  },
  {
    id: 'family',
    name: '家事',
    summary: '婚姻家庭、继承与未成年人保护',
    coreTitles: [
      '中华人民共和国民法典',
      '最高人民法院关于适用《中华人民共和国民法典》婚姻家庭编的解释（二）',
      '最高人民法院关于适用《中华人民共和国民法典》继承编的解释（一）',
      '中华人民共和国反家庭暴力法',
      '中华人民共和国妇女权益保障法',
      '中华人民共和国未成年人保护法',
    ],
    keywords: ['婚姻家庭', '继承', '收养', '未成年人', '妇女权益', '家庭暴力', '老年人权益'],
  },
  {
    id: 'corporate',
    name: '公司与投融资',
    summary: '公司法、证券与破产',
    coreTitles: [
      '中华人民共和国公司法',
      '中华人民共和国证券法',
      '中华人民共和国企业破产法',
      '中华人民共和国合伙企业法',
      '最高人民法院关于适用《中华人民共和国公司法》若干问题的规定（三）',
    ],
    keywords: ['公司', '证券', '破产', '合伙企业', '外商投资', '企业国有资产', '基金'],
  },
  {
    id: 'ip',
    name: '知识产权',
    summary: '专利、商标、著作权与反不正当竞争',
    coreTitles: [
      '中华人民共和国专利法',
      '中华人民共和国商标法',
      '中华人民共和国著作权法',
      '中华人民共和国反不正当竞争法',
    ],
    keywords: ['专利', '商标', '著作权', '商业秘密', '反不正当竞争', '集成电路', '植物新品种'],
  },
  {
    id: 'administrative',
    name: '行政',
    summary: '行政处罚许可、行政诉讼与复议',
    coreTitles: [
      '中华人民共和国行政处罚法',
      '中华人民共和国行政许可法',
      '中华人民共和国行政诉讼法',
      '中华人民共和国行政复议法',
      '中华人民共和国行政强制法',
      '中华人民共和国国家赔偿法',
    ],
    keywords: ['行政处罚', '行政许可', '行政诉讼', '行政复议', '行政强制', '政府信息公开', '国家赔偿'],
  },
  {
    id: 'realestate',
    name: '房地产与建工',
    summary: '建设工程、土地房屋与招标投标',
    coreTitles: [
      '中华人民共和国城市房地产管理法',
      '中华人民共和国土地管理法',
      '中华人民共和国建筑法',
      '中华人民共和国招标投标法',
      '最高人民法院关于审理建设工程施工合同纠纷案件适用法律问题的解释（一）',
    ],
    keywords: ['建设工程', '房屋', '土地管理', '城市房地产', '物业', '招标投标', '不动产登记'],
  },
]
