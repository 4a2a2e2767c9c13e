import { expect, test } from 'vitest'
import type { Law } from '../../../shared/library/laws'
import { countCategories, describeDesk, filterDesk, lawListMetaLine } from './deskFilter'

const blank = { category: '', issuingAuthority: '', officialId: '', effectiveDate: '', isFavorite: false }
const laws = [
  { ...blank, title: '公司法', category: '法律', issuingAuthority: '全国人大常委会', isFavorite: true },
  { ...blank, title: '商标法实施条例', category: '行政法规 ' },
  { ...blank, title: '内部规定' },
  { ...blank, title: 'WTO 协定', officialId: '法释〔2020〕1号' },
] as Law[]
const titles = (chip: string, text: string) => filterDesk(laws, chip, text).map(({ title }) => title)

test('the desk is filtered by chip and text, whatever the letter case', () => {
  expect(countCategories(laws)).toEqual([
    ['其他', 2],
    ['法律', 1],
    ['行政法规', 1],
  ])
  expect([titles('置顶', ''), titles('其他', ' wto '), titles('全部', '人大'), titles('法律', '条例')]).toEqual([
    ['公司法'],
    ['WTO 协定'],
    ['公司法'],
    [],
  ])
  expect(titles('全部', '商标条例')).toEqual(['商标法实施条例'])
  expect(titles('全部', '全国常委会')).toEqual(['公司法'])
})

test('the provinces of the desk are named in the order of their laws', () => {
  const byRegion = ['上海', '北京', '广东', '海南'].map((region, index) => ({
    region,
    count: 9 - index,
    currentCount: 0,
  }))
  expect(describeDesk(laws, null)).toBe('案头 4 部')
  expect(describeDesk(laws, { lawCount: 40, byRegion })).toBe(
    '案头 40 部 · 其中地方性法规 30 部（上海 9 · 北京 8 · 广东 7 等 4 个省）',
  )
  const own = { ...blank, title: '某市养犬条例', category: '地方性法规' } as Law
  expect(describeDesk([...laws, own], { lawCount: 5, byRegion: byRegion.slice(3) })).toBe(
    '案头 5 部 · 其中地方性法规 7 部（海南 6 · 未分省 1）',
  )
  expect(laws.map(lawListMetaLine)).toEqual(['全国人大常委会 · 法律', '行政法规 ', '暂无公布信息', '法释〔2020〕1号'])
})
