import { expect, test } from 'vitest'
import { authoritySubRegion, PROVINCES, regionPackFile, regionSlug } from './provinces'

test('every province has a file name of its own', () => {
  expect(new Set(PROVINCES.map(regionPackFile)).size).toBe(PROVINCES.length)
  expect(() => regionSlug('江南')).toThrow('未知省级行政区：江南')
})

test.each([
  ['吉林', '吉林市人民代表大会常务委员会', '吉林市'],
  ['吉林', '吉林省人民代表大会常务委员会', ''],
  ['北京', '北京市人民代表大会常务委员会', ''],
  ['广西', '广西壮族自治区人大常委会', ''],
  ['上海', '浦东新区人大常委会', ''],
  ['浙江', '景宁畲族自治县人大', '景宁畲族自治县'],
  ['浙江', '', ''],
])('in %s, %s stands for %o', (region, authority, place) => {
  expect(authoritySubRegion(region, authority)).toBe(place)
})
