// A contract from its file to its clauses.

import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import type { Task } from '../base/serve'
import { makeTestFolder } from '../base/testFolder'
import { parseContractFile } from './contractPreview'

const task: Task = { signal: new AbortController().signal, push: () => {} }

async function readClauses(name: string, text: string): Promise<string[]> {
  const filePath = path.join(makeTestFolder(), name)
  fs.writeFileSync(filePath, text)
  const result = await parseContractFile(task, filePath)
  if (result.status !== 'ok') throw new Error(JSON.stringify(result))
  return result.preview.clauses.map((clause) => clause.text)
}

test('headings of a Markdown contract begin its clauses', async () => {
  const text =
    '# 买卖合同\n\n**甲方：**青屿建材\n\n## 第一条 标的\n\n水泥。\n\n## 第二条 价款\n\n1. 壹万元。\n\n### 第三条 其他\n'
  const clauses = ['买卖合同\n甲方：青屿建材', '第一条 标的\n水泥。', '第二条 价款\n1. 壹万元。', '第三条 其他']
  expect(await readClauses('合同.md', text)).toEqual(clauses)
})

test('the rows of a table in a text file stay lines, a wrapped sentence is joined', async () => {
  const rows = [
    '第一期\t合同签订之日起五个工作日内支付\t30%\t30,000',
    '第二期\t全部货物验收合格之日起三十日内\t70%\t70,000',
  ]
  const wrapped = ['买方逾期付款的，应当按照逾期金额的万分之五，', '按日支付违约金。']
  const [clause = ''] = await readClauses('合同.txt', [...rows, ...wrapped].join('\n'))
  expect(clause.split('\n')).toEqual([...rows.map((row) => row.replaceAll('\t', ' ')), wrapped.join('')])
})
