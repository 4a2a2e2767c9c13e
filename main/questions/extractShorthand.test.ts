// Quick notes are read by rules and by a model, and say which half is missing.

import { dialog, safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { setAiSettings } from '../ai/aiSettings'
import { allowCloud } from '../ai/testPrivacy'
import { fail, say, startModelService } from '../ai/testService'
import { setMaskRules } from '../ai/transportHooks'
import { setPreferences } from '../base/preferences'
import { useTestDatabase } from '../database/testDatabase'
import { createFolder } from '../folders/folders'
import { readMaskRules } from '../folders/maskRules'
import { addFolderSubject } from '../folders/subjects'
import { extractShorthand } from './extractShorthand'

const NOTES = '鼎川机电2026年3月6日收到判决书，欠款20万元。'
let folderId: string

beforeEach(() => {
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  const db = useTestDatabase()
  folderId = createFolder(db, { name: '案件' }).id
  addFolderSubject(db, folderId, { value: '北京鼎川机电有限公司' })
  return () => vi.restoreAllMocks()
})

const connect = (customBaseUrl: string) => setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'k', model: 'm' })

test('what a model quotes is found, though the name went out as a pseudonym and came back in full', async () => {
  allowCloud()
  setPreferences({ aiMaskIdentifiers: true })
  setMaskRules(readMaskRules)
  vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false })
  const anchor = { type: 'judgment_served', date: '2026-03-06', quote: '甲公司2026年3月6日收到判决书' }
  const service = await startModelService([say(JSON.stringify({ narrative: {}, anchors: [anchor] }))], '127.0.0.2')
  connect(service.baseUrl)
  const draft = await extractShorthand(folderId, 'intake', NOTES)
  expect(JSON.stringify(service.asked[0]?.body)).toContain('甲公司2026年3月6日')
  expect(draft).toMatchObject({ rejected: [], anchors: [{ basis: NOTES }] })
  expect(draft.notice).toBeUndefined()
})

test('without its model half the draft says what is missing', async () => {
  const extract = async (text = NOTES) => {
    const { notice, ruleFacts } = await extractShorthand(folderId, 'intake', text)
    return [notice, ruleFacts.length]
  }
  expect(await extract()).toEqual([expect.stringMatching(/^请先在设置.*。这次只做了本机识别/), 2])
  connect((await startModelService([say('我不清楚')])).baseUrl)
  expect(await extract()).toEqual([expect.stringContaining('输出无法解析'), 2])
  connect((await startModelService([fail(500)])).baseUrl)
  expect(await extract()).toEqual([expect.stringMatching(/^模型这一步没跑通（.*）。本机识别/), 2])
  expect(await extract(NOTES + '略'.repeat(12_000))).toEqual([expect.stringMatching(/^这段记录太长/), 2])
  // The end of what is read is the end of a sentence, not 2026年3月1.
  const long = `${'略'.repeat(11_990)}。\n2026年3月15日开庭`
  expect(await extract(long)).toEqual([expect.stringContaining('略。”为止，后面的还在输入框里'), 0])
  await expect(extract('  ')).rejects.toThrow('速记内容是空的')
})

test('notes whose reply could not be read are sent again, not answered from the archive', async () => {
  connect((await startModelService([say('我不清楚'), say('{"narrative":{"案由":"买卖合同"}}')])).baseUrl)
  expect((await extractShorthand(folderId, 'intake', NOTES)).narrativeFacts).toEqual([])
  expect((await extractShorthand(folderId, 'intake', NOTES)).narrativeFacts).toMatchObject([{ value: '买卖合同' }])
})
