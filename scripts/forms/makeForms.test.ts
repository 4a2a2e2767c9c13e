import fs from 'node:fs'
import path from 'node:path'
import { describe, expect, test } from 'vitest'
import { describeFormAssetGap } from '../../shared/forms/formCorpus'
import type { FormSchema } from '../../shared/forms/formTypes'
import { makeForms } from './makeForms'

const folder = path.resolve(import.meta.dirname, '../../data/forms')
const list = (kind: string) => fs.readdirSync(path.join(folder, kind)).map((name) => `${kind}/${name}`)

test('the forms that ship are those that the data describes', async () => {
  const files = await makeForms(path.join(folder, 'official'))
  const advice = 'Run `npm run forms` and commit what it writes.'
  expect([...list('schemas'), ...list('templates')].sort(), advice).toEqual([...files.keys()].sort())
  const changed = [...files].filter(([name, bytes]) => !fs.readFileSync(path.join(folder, name)).equals(bytes))
  expect(
    changed.map(([name]) => name),
    advice,
  ).toEqual([])
})

describe('a form holds what the Civil Procedure Law asks for', () => {
  const identity = ['姓名（名称）', '性别', '住所地', '法定代表人（主要负责人）及职务']
  const full = [...identity, '出生日期', '民族', '职业', '工作单位', '联系电话']
  const of = (group: string, fields: string[]) => fields.map((field) => `${group}·${field}`)
  const evidence = ['证据·证据和证据来源', '证据·证人及住所']
  const complaint = [
    ...of('原告', full),
    ...of('被告', [...identity, '工作单位']),
    '诉讼请求',
    '事实与理由',
    ...evidence,
  ]
  const original = of('原审', ['原审人民法院', '原审案号', '案由'])
  const needs: [RegExp, string[]][] = [
    [/^民事起诉状/, complaint],
    [/^民事答辩状/, [...of('答辩人', full), '答辩意见']],
    [/^民事上诉状/, [...of('上诉人', identity), ...of('被上诉人', identity), ...original, '上诉请求事项', '上诉理由']],
  ]
  test.each(list('schemas'))('%s', (file) => {
    const { id, slots }: FormSchema = JSON.parse(fs.readFileSync(path.join(folder, file), 'utf8'))
    const labels = slots.map(({ label }) => label)
    const [, needed = []] = needs.find(([name]) => name.test(id)) ?? []
    expect(labels).toEqual(expect.arrayContaining(needed))
    expect(new Set(labels).size).toBe(labels.length)
    // Without the judgment that it is against, no court takes an appeal.
    const required = slots.filter((slot) => slot.required && original.includes(slot.label))
    expect(required).toHaveLength(/上诉状/.test(id) ? original.length : 0)
  })
})

test.each([
  [[10, 10, 10], '10 份已全部编译并可回填'],
  [[10, 8, 7], '2 份官方文本还没编译成要素表；1 份缺可回填的模板'],
  [[10, 8, 9], '2 份官方文本还没编译成要素表'],
  [[8, 10, 10], '份数对不上（官方 8 / 要素表 10 / 模板 10）'],
])('of %j files: %s', ([officialCount = 0, schemaCount = 0, templateCount = 0], text) => {
  expect(describeFormAssetGap({ officialCount, schemaCount, templateCount }).text).toBe(text)
})
