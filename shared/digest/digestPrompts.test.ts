import { expect, test } from 'vitest'
import {
  buildAnalysisMessages,
  buildBundleMessages,
  buildDigestMessages,
  clipBundleFiles,
  digestRecordTask,
  listLeftOut,
} from './digestPrompts'

const contentOf = (messages: { content: unknown }[]) => String(messages[1]?.content)

test('a summary and an analysis of one document begin alike', () => {
  const summary = buildDigestMessages('judgment', { fileName: '判决.pdf', text: '原文' })
  const analysis = buildAnalysisMessages({ fileName: '判决.pdf', text: '原文' })
  expect(summary[0]).toEqual(analysis[0])
  const source = '=== 原文《判决.pdf》 ===\n原文\n\n'
  expect([contentOf(summary), contentOf(analysis)].every((content) => content.startsWith(source))).toBe(true)
  expect(contentOf(summary).match(/^## [^（\n]+/gm)).toEqual([
    '## 案件基本信息',
    '## 诉讼请求',
    '## 争议焦点',
    '## 法院认定',
    '## 裁判结果',
    '## 引用法条',
  ])
  expect(contentOf(buildDigestMessages('generic', { fileName: '判决.pdf', text: '原文' }))).not.toContain('## ')
})

test('a long document is cut between characters, and the model is told', () => {
  const note = '\n\n（原文过长，以上为截断后的部分）'
  const ask = (count: number) => contentOf(buildDigestMessages('generic', { fileName: 'a', text: '𠮷'.repeat(count) }))
  expect(ask(30_000)).not.toMatch(/截断|没有给全/)
  expect(ask(30_001)).toContain(`${'𠮷'.repeat(30_000)}${note}\n（材料没有给全：《a》只读了前 30,000 字。`)
})

test('pages of a scan that nobody has read are told, and so is what is cut from a case file', () => {
  const ocr = { engine: 'x', confidence: 1, pagesDone: 30, pagesTotal: 90, truncated: true }
  const files = [
    { fileName: '判决', text: '文'.repeat(5), ocr },
    { fileName: '诉状', text: '文'.repeat(5) },
  ]
  expect(listLeftOut(files, 5)).toEqual([
    '《判决》、《诉状》各只读了前 50%',
    '《判决》：扫描件共 90 页，只识别了前 30 页',
  ])
  expect(contentOf(buildBundleMessages(files))).toContain('（材料没有给全：《判决》：扫描件共 90 页')
})

test('each file of a case keeps its share', () => {
  const keep = (...lengths: number[]) =>
    clipBundleFiles(lengths.map((length) => ({ fileName: '', text: '文'.repeat(length) }))).map(({ text, clipped }) =>
      clipped ? text.length : 'whole',
    )
  expect(keep(299_999, 1)).toEqual(['whole', 'whole'])
  expect(keep(200_000, 100_000, 1)).toEqual([199_999, 99_999, 'whole'])
  expect(keep(290_000, 20_000)).toEqual([280_645, 19_354])

  const content = contentOf(
    buildBundleMessages([
      { fileName: '诉状', text: '文' },
      { fileName: '空', text: '' },
    ]),
  )
  expect(
    content.startsWith('=== 文件1《诉状》 ===\n文\n\n=== 文件2《空》 ===\n\n请通读上述同一案件的 2 份卷宗文件'),
  ).toBe(true)
})

test('a record without a known task is a summary', () => {
  expect([{ task: 'bundle' }, { task: 'x' }, null].map(digestRecordTask)).toEqual(['bundle', 'summary', 'summary'])
})
