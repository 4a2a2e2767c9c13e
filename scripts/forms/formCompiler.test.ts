// Sheets of the courts come as they come: a label in the wrong place means a value in the wrong place.

import fs from 'node:fs'
import { describe, expect, test } from 'vitest'
import { sha256 } from '../../main/base/hash'
import { makeParagraph } from '../../main/documents/testDocuments'
import { fillFormDocx } from '../../main/forms/formDocx'
import { docxParagraphTexts } from '../../main/forms/testDocx'
import { compileTestForm, makeTable } from '../../main/forms/testForms'
import { classifyLabel, cleanGroupName } from './formCompiler'

const run = (text: string, format = '') => `<w:r>${format && `<w:rPr>${format}</w:rPr>`}<w:t>${text}</w:t></w:r>`

test('a row of a party becomes a choice and its fields, with what a case can fill in', () => {
  const { schema, templatePath } = compileTestForm(
    makeTable([['2、被告（自然人）', '姓名：出生日期：  年  月  日民族：性别：男□ 女□'], ['是否上诉理由：']]),
  )
  expect(schema.id).toBe('起诉状')
  expect(schema.slots.map(({ asks: _asks, ...slot }) => slot)).toEqual([
    {
      key: 'enum_0',
      label: '被告（自然人）·选择',
      type: 'enum',
      required: false,
      options: ['男', '女'],
      blockIndex: 0,
    },
    { key: 'text_1', label: '被告（自然人）·姓名', type: 'text', required: true, carryFrom: '当事人', blockIndex: 0 },
    {
      key: 'date_2',
      label: '被告（自然人）·出生日期',
      type: 'date',
      required: false,
      blockIndex: 0,
      blank: '  年  月  日',
    },
    { key: 'text_3', label: '被告（自然人）·民族', type: 'text', required: false, blockIndex: 0 },
    { key: 'text_4', label: '被告（自然人）·性别', type: 'text', required: false, blockIndex: 0 },
    { key: 'longtext_5', label: '否上诉理由', type: 'longText', required: true, blockIndex: 1 },
  ])
  const party = { of: 'party', role: '被告', kind: 'person' }
  const facts = ['name', 'birthday', 'ethnicGroup', 'gender'].map((fact) => ({ ...party, fact }))
  expect(schema.slots.map(({ asks }) => asks)).toEqual([undefined, ...facts, undefined])
  const template = fs.readFileSync(templatePath)
  expect(schema.sourceHash).toBe(sha256(template))
  expect(docxParagraphTexts(template)).toEqual([
    '2、被告（自然人）',
    '姓名：{{text_1}}出生日期：{{date_2}}民族：{{text_3}}性别：{{text_4}}男{{enum_0__o0}} 女{{enum_0__o1}}',
    '是否上诉理由：{{longtext_5}}',
  ])
})

test('a sheet as the courts publish them: blanks in a sentence, claims in a cell of their own, a question within another', () => {
  const { schema, templatePath } = compileTestForm(
    makeTable([
      ['诉讼请求', '<w:p/>'],
      ['事实与理由'],
      ['<w:p w:rsid="1"></w:p>'],
      ['2.其他请求（可另附页）', '<w:p/>'],
      ['具状人（签名、盖章）', '<w:p/>'],
      ['类型', '规模：大□ 小□ 性质：国有□ 民营□'],
      ['1.本金', '截至　年　月　日止，尚欠本金    元（人民币）'],
      ['委托诉讼代理人', '有□ 一般授权□ 特别授权□ 无□'],
    ]),
  )
  expect(schema.slots.map(({ label, type, options = [] }) => [label, type, ...options])).toEqual([
    ['诉讼请求', 'longText'],
    ['事实与理由', 'longText'],
    ['其他请求', 'longText'],
    ['类型·选择', 'enum', '大', '小'],
    ['类型·国有／民营', 'enum', '国有', '民营'],
    ['类型·规模', 'text'],
    ['类型·性质', 'text'],
    ['本金·截至日期', 'date'],
    ['本金·尚欠本金', 'amount'],
    ['委托诉讼代理人·选择', 'enum', '有', '无'],
    ['委托诉讼代理人·一般授权／特别授权', 'enum', '一般授权', '特别授权'],
  ])
  function fill(given: Record<string, string>): string[] {
    const values = Object.fromEntries(schema.slots.map(({ key, label }) => [key, given[label] ?? '']))
    return docxParagraphTexts(fillFormDocx({ templatePath, schema, values }))
  }
  expect(fill({ 诉讼请求: '还款', 事实与理由: '借款' })).toEqual([
    ...['诉讼请求', '还款', '事实与理由', '借款', '2.其他请求（可另附页）', '', '具状人（签名、盖章）'],
    ...['类型', '规模：大□ 小□ 性质：国有□ 民营□', '1.本金', '截至　年　月　日止，尚欠本金    元（人民币）'],
    ...['委托诉讼代理人', '有□ 一般授权□ 特别授权□ 无□'],
  ])
  const power = { '委托诉讼代理人·一般授权／特别授权': '特别授权' }
  const filled = fill({ 本金·截至日期: '2024-03-05', 本金·尚欠本金: '5', ...power })
  expect(filled).toContain('截至2024年3月5日止，尚欠本金5.00元（伍元整）（人民币）')
  expect(filled).toContain('有□ 一般授权□ 特别授权☑ 无□')
})

test('an agent is neither required nor the party', () => {
  const { schema } = compileTestForm(makeTable([['委托诉讼代理人', '姓名：联系电话：']]))
  expect(schema.slots.map(({ required, carryFrom }) => [required, carryFrom])).toEqual([
    [false, undefined],
    [false, undefined],
  ])
})

const bold = '<w:b/>'
test.each([
  ['a label that is the end of another', '单位名称：名称：', ['单位名称：{{text_0}}名称：{{text_1}}']],
  ['the same label twice', '签名：签名：', ['签名：{{text_0}}签名：{{text_1}}']],
  [
    'boxes in runs of their own',
    `<w:p>${run('甲')}${run('□', bold)}${run(' 乙')}${run('□', bold)}</w:p>`,
    ['甲{{enum_0__o0}} 乙{{enum_0__o1}}'],
  ],
  ['a label cut by pauses in writing', `<w:p>${run('案')}${run('由：')}</w:p>`, ['案由：{{text_0}}']],
  [
    'a label cut by its format',
    `<w:p>${run('案')}${run('由：', bold)}${run('地点：')}</w:p>`,
    ['案由：地点：{{text_1}}'],
  ],
  ['an empty paragraph before it', `<w:p w:rsid="1"/>${makeParagraph('案由：')}`, ['案由：{{text_0}}']],
  ['words that ask for nothing', '说明：注：Email：E-mail地址：', ['说明：注：Email：E-mail地址：{{mail_0}}']],
])('%s', (_what, cell, texts) => {
  const { templatePath } = compileTestForm(makeTable([[cell]]))
  expect(docxParagraphTexts(fs.readFileSync(templatePath))).toEqual(texts)
})

test('the text for the preview has a line for each paragraph, and a choice in words', () => {
  const paragraphs = (...texts: string[]) => texts.map((text) => makeParagraph(text)).join('')
  const { schema } = compileTestForm(
    makeTable([
      ['当事人'],
      ['代理权限', '一般授权□　特别授权□'],
      ['管辖约定', paragraphs('有□ 无□', '内容：')],
      ['事故', `<w:p>${run('地点：')}<w:r><w:tab/></w:r>${run('时间：')}</w:p>${makeParagraph('经过：')}`],
    ]),
  )
  expect(schema.blocks.map(({ text }) => text)).toEqual([
    '当事人',
    '代理权限：{{enum_0}}',
    '管辖约定：{{enum_1}}\n内容：{{longtext_2}}',
    '事故：\n地点：{{text_3}}　时间：{{date_4}}\n经过：{{longtext_5}}',
  ])
})

test.each([
  ['诉讼请求金额', 'amount'],
  ['联系地址', 'address'],
  ['住所地（主要办事机构所在地）', 'address'],
  ['注册地/登记地', 'text'],
  ['证件号码', 'idCard'],
  ['签订时间', 'date'],
  ['证据清单', 'longText'],
])('%s is of type %s', (label, type) => expect(classifyLabel(label).type).toBe(type))

test('a long name of a group is cut', () => {
  expect(cleanGroupName(`3、${'当'.repeat(30)}`)).toBe(`${'当'.repeat(24)}…`)
})

describe('a file that gives no form is named', () => {
  test.each([
    ['no table', makeParagraph('姓名：'), '没有找到表格'],
    ['no field', makeTable([['当事人', '张三']]), '一个槽位都没识别出来'],
    ['no text at all', '', '没有找到表格'],
  ])('%s', (_why, body, message) => {
    expect(() => compileTestForm(body)).toThrow(`起诉状.DOCX（起诉状）：${message}`)
  })
})
