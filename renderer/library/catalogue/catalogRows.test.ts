import { expect, test } from 'vitest'
import type { CatalogLaw } from '../../../shared/corpus/lawData'
import type { Law } from '../../../shared/library/laws'
import { PRACTICE_AREAS } from '../../../shared/library/practiceAreas'
import { ALL, PINNED } from '../desk/deskFilter'
import { type CatalogFilter, cloudOnlyCategories, filterCatalog, findLocalLaws } from './catalogRows'

const entry = (lawId: string, title: string, more: Partial<CatalogLaw> = {}): CatalogLaw => {
  const numbers = { articleCount: 1, sizeBytes: 1000 }
  return { lawId, title, ...numbers, effectiveDate: '', status: 'effective', category: '法律', ...more }
}
const catalog = [
  entry('company-2018', '中华人民共和国公司法', { status: 'amended' }),
  entry('company', '中华人民共和国公司法'),
  entry('labor', '劳动法'),
  entry('tax', '税收条例', { category: '行政法规' }),
  entry('river', '河道条例', { region: '广东', category: '地方性法规' }),
  entry('dogs', '养犬条例', { region: '广东', subRegion: '深圳市' }),
  entry('cats', '养猫条例', { region: '广东', subRegion: '潮州市' }),
]
const law = (id: string, title: string) => ({ id, title, category: '法律' }) as Law

test('an older text on the desk does not stand for the law in force, one of the user does', () => {
  const desk = [law('company-2018', '中华人民共和国公司法'), law('law-1a2b', '劳动法')]
  const found = [...findLocalLaws(catalog, desk)].map(([lawId, { id }]) => [lawId, id])
  expect(found).toEqual([
    ['company-2018', 'company-2018'],
    ['labor', 'law-1a2b'],
  ])
  expect(cloudOnlyCategories(catalog, desk, null)).toEqual([['行政法规', 1]])
  expect(cloudOnlyCategories(catalog, desk, '广东')).toEqual([['地方性法规', 1]])
})

const cases: [string, Partial<CatalogFilter>, string[]][] = [
  ['national laws in force', {}, ['company', 'labor', 'tax']],
  ['older texts too, once there is a text', { text: ' 公司 ' }, ['company-2018', 'company']],
  [
    'one that the desk still takes to be in force',
    { outdatedIds: new Set(['company-2018']) },
    ['company-2018', 'company', 'labor', 'tax'],
  ],
  ['a law by its short name', { text: '公法' }, ['company-2018', 'company']],
  ['a category', { chip: '行政法规' }, ['tax']],
  ['nothing among the pinned laws', { chip: PINNED }, []],
  ['a province', { region: '广东' }, ['river', 'dogs', 'cats']],
  ['the laws of the province itself', { region: '广东', city: '' }, ['river']],
  ['all when the chosen city has none left', { region: '广东', city: '深圳市', text: '养猫' }, ['cats']],
  ['what a field of practice needs, whatever the category', { area: PRACTICE_AREAS[4], chip: '行政法规' }, ['company']],
]
test.each(cases)('lists %s', (_why, filter, ids) => {
  const { rows } = filterCatalog(catalog, { text: '', chip: ALL, area: null, region: null, city: null, ...filter })
  expect(rows.map(({ lawId }) => lawId)).toEqual(ids)
})

test('cities stand behind their province, by count and then by name', () => {
  const { cities } = filterCatalog(catalog, { text: '', chip: ALL, area: null, region: '广东', city: '深圳市' })
  expect(cities.map(([city]) => city)).toEqual(['', '潮州市', '深圳市'])
})
