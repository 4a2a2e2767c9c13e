import { expect, test } from 'vitest'
import {
  buildAnalysisMessages,
  buildBundleMessages,
  buildDigestMessages,
  clipBundleFiles,
  digestRecordTask,
} from './digestPrompts'

const contentOf = (messages: { content: unknown }[]) => String(messages[1]?.content)

test('a summary and an analysis of one document begin alike', () => {
  const summary = buildDigestMessages('judgment', '判决.pdf', '原文')
  const analysis = buildAnalysisMessages('判决.pdf', '原文')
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
  expect(contentOf(buildDigestMessages('generic', '判决.pdf', '原文'))).not.toContain('## ')
})

test('a long document is cut between characters, and the model is told', () => {
  const note = '\n\n（原文过长，以上为截断后的部分）'
  expect(contentOf(buildDigestMessages('generic', 'a', '𠮷'.repeat(30_000)))).not.toContain(note)
  expect(contentOf(buildDigestMessages('generic', 'a', '𠮷'.repeat(30_001)))).toContain(`${'𠮷'.repeat(30_000)}${note}`)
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
