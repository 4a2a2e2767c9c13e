// What leaves for the court must open, say what the user typed, and have no marker left in it.

import fs from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import type { FormSchema, FormSlot, FormValues } from '../../shared/forms/formTypes'
import { makeDocx, makeParagraph } from '../documents/testDocuments'
import { fillFormDocx } from './formDocx'
import { docxParagraphTexts } from './testDocx'
import { compileTestForm, makeTable } from './testForms'
import { mergeRunsInParagraph } from './wordXml'

const form = () =>
  compileTestForm(makeTable([['原告', '姓名：'], ['性别', '男□ 女□'], ['诉讼请求：'], ['金额：日期：']]))
const values = { text_0: '张三', enum_1: '女', longtext_2: '还款', amount_3: '1234.5', date_4: '2024-03-05' }

test('values stand where they belong, sums and dates as courts want them', () => {
  expect(docxParagraphTexts(fillFormDocx({ ...form(), values }))).toEqual([
    '原告',
    '姓名：张三',
    '性别',
    '男□ 女☑',
    '诉讼请求：还款',
    '金额：1,234.50元（壹仟贰佰叁拾肆元伍角）日期：2024年3月5日',
  ])
})

test.each([
  ['XML and codes of replacements', '<甲> & "乙" $& $\'', '<甲> & "乙" $& $\''],
  ['what looks like a marker', '{{text_0}}{{无}}', '{{text_0}}{{无}}'],
  ['control characters of pasted text', '一\u0000\u0007\u001f二\ufffe', '一二'],
  ['half a character', `好\ud83d`, '好\ufffd'],
  ['a whole one beyond the common plane', '𠮷', '𠮷'],
])('%s', (_what, typed, written) => {
  const { texts } = read(fillFormDocx({ ...form(), values: { ...values, longtext_2: typed } }))
  expect(texts).toContain(`诉讼请求：${written}`)
})

test('each claim begins a line, also those that were parted by page breaks', () => {
  const { document } = read(fillFormDocx({ ...form(), values: { ...values, longtext_2: '1.甲\r\n2.乙\f3.丙\v4.丁' } }))
  expect(document.getElementsByTagName('w:br')).toHaveLength(3)
})

const slot = (fields: Partial<FormSlot>): FormSlot => ({
  key: 'name',
  label: '姓名',
  type: 'text',
  required: true,
  blockIndex: 0,
  ...fields,
})
const evidence = slot({
  key: 'evidence',
  label: '证据',
  type: 'table',
  required: false,
  columns: [{ key: 'title' }, { key: 'page' }],
})

/** A template written by hand. */
function fill(body: string, slots: FormSlot[], given: FormValues, sourceUrl = '') {
  const { schema, templatePath } = form()
  fs.writeFileSync(templatePath, makeDocx(body))
  const own: FormSchema = { ...schema, name: '起诉状', sourceUrl, slots }
  return docxParagraphTexts(fillFormDocx({ templatePath, schema: own, values: given, skipHashCheck: true }))
}

const evidenceRow = makeTable([['{{evidence_title}}', '第{{evidence_page}}页']])

test('a table has a row for each row of data', () => {
  expect(fill(evidenceRow, [evidence], { evidence: [['借条{{x}}', '1'], ['流水']] })).toEqual([
    '借条{{x}}',
    '第1页',
    '流水',
    '第页',
  ])
  expect(fill(evidenceRow, [evidence], { evidence: [] })).toEqual([])
})

test.each([
  ['a marker without a value', evidenceRow, [evidence], '未填充的标记（evidence_title、evidence_page）'],
  ['a required place that is gone', makeParagraph('姓名：'), [slot({})], '找不到这些必填要素的位置：姓名'],
  ['a choice without options', makeParagraph('甲{{name__o0}}'), [slot({ type: 'enum', required: false })], 'name__o0'],
])('%s stops the export', (_why, body, slots, message) => {
  expect(() => fill(body, slots, {})).toThrow(message)
})

test('a template that isn’t the one of the schema is refused, and called official only when a court published it', () => {
  const { schema, templatePath } = form()
  fs.appendFileSync(templatePath, ' ')
  const fillWith = (sourceUrl: string) => () => fillFormDocx({ templatePath, schema: { ...schema, sourceUrl }, values })
  expect(fillWith('')).toThrow('文书模板「起诉状」与随版发布的版本不一致')
  expect(fillWith('https://court.example')).toThrow('官方示范文本（起诉状）与随版发布的版本不一致')
})

const text = '<w:t>乙</w:t>'
test.each([
  ['runs of the same format', '<w:r><w:t>甲 </w:t></w:r><w:r w:rsidR="1"><w:t xml:space="preserve">乙</w:t></w:r>', 1],
  ['another format', `<w:r><w:t>甲</w:t></w:r><w:r><w:rPr><w:b/></w:rPr>${text}</w:r>`, 2],
  ['a symbol beside the text', `<w:r><w:t>甲</w:t></w:r><w:r>${text}<w:sym w:char="F052"/></w:r>`, 2],
  ['a note’s number', `<w:r><w:t>甲</w:t></w:r><w:r><w:footnoteReference w:id="1"/>${text}</w:r>`, 2],
])('%s: nothing but neighbours of one format are joined', (_what, runs, count) => {
  const merged = mergeRunsInParagraph(`<w:p><w:pPr/>${runs}<w:bookmarkEnd/></w:p>`)
  expect(merged.match(/<w:r[ >]/g)).toHaveLength(count)
  expect(merged).toContain('<w:pPr/>')
  expect(merged.endsWith('<w:bookmarkEnd/></w:p>')).toBe(true)
})

/** What these tests need of jsdom, which has no types here. */
type Dom = {
  JSDOM: new () => { window: { DOMParser: new () => { parseFromString(xml: string, type: string): Parsed } } }
}
type Parsed = { getElementsByTagName(name: string): ArrayLike<unknown> }
const { JSDOM } = await vi.importActual<Dom>('jsdom')

/** As strict as Word. */
function read(bytes: Uint8Array) {
  const xml = strFromU8(unzipSync(bytes)['word/document.xml'] ?? new Uint8Array())
  const parser = new new JSDOM().window.DOMParser()
  const document = parser.parseFromString(xml.replace('<w:document', '<w:document xmlns:w="w"'), 'application/xml')
  expect(document.getElementsByTagName('parsererror')).toHaveLength(0)
  return { document, texts: docxParagraphTexts(bytes) }
}
