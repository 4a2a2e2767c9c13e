// A court form from the case to the file: the pages, the main process and the disk take part.

import fs from 'node:fs'
import path from 'node:path'
import { expect } from 'vitest'
import { docxParagraphTexts } from '../main/forms/testDocx'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, test, until } from './program'

declare const kestrane: Bridge

const IDENTITY_NUMBER = '11010519491231002X'

test('both parties and the one identity number stand once, in their places, in the file for the court', async ({
  program,
}) => {
  const folderId = await program.ask(async (number) => {
    const { id } = await kestrane.createFolder({ name: '张三诉李四' })
    await kestrane.addFolderSubject(id, { value: '张三', role: '原告' })
    await kestrane.addFolderSubject(id, { value: '李四', role: '被告' })
    await kestrane.saveFolderFact(id, { field: '身份证号', value: number })
    return id
  }, IDENTITY_NUMBER)
  const page = await program.open(`/folder/${folderId}?tab=documents`)
  await page.getByRole('link', { name: '民事起诉状（民间借贷纠纷）' }).click()
  await page.getByText('已从案件夹带入 2 项要素').waitFor()
  // Whose the number is only the lawyer knows.
  await page.getByRole('button', { name: IDENTITY_NUMBER }).first().click()

  const claims = page.getByLabel('诉讼请求', { exact: true })
  await claims.pressSequentially('1.还款；')
  await claims.press('Enter')
  await claims.pressSequentially('2.付息。')
  await page.getByLabel('事实与理由', { exact: true }).fill('至今未还。')
  await page.getByLabel('本金·尚欠本金').pressSequentially('100000')
  const file = path.join(makeTemporaryFolder(), '起诉状.docx')
  program.answerSaveDialog(file)
  await page.getByRole('button', { name: '导出 Word' }).click()
  await page.getByText(`已导出：${file}`).waitFor()
  expect(await program.take('showSaveDialog')).toMatchObject({
    defaultPath: '民事起诉状（民间借贷纠纷） 张三诉李四.docx',
  })

  const written = docxParagraphTexts(fs.readFileSync(file)).filter((text) =>
    /[张李]三|李四|\d{17}|尚欠本金|诉讼请求/.test(text),
  )
  expect(written).toEqual([
    '姓名（名称）：张三',
    `身份证号：${IDENTITY_NUMBER}`,
    '姓名（名称）：李四',
    '诉讼请求：1.还款；2.付息。',
    '尚欠本金：100,000.00元（壹拾万元整）',
  ])

  // What was typed waits with the case, in any window.
  const later = await program.open(`/forms/${encodeURIComponent('民事起诉状（民间借贷纠纷）')}?folder=${folderId}`)
  const reasons = later.getByLabel('事实与理由', { exact: true })
  await until('the typed text', async () => (await reasons.inputValue()) === '至今未还。')
})
