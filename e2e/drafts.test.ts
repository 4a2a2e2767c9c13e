// A complaint from the empty page to the Word file, over a model service that answers by a script. Whatever the lawyer has
// typed on the way is there after a restart.

import fs from 'node:fs'
import path from 'node:path'
import { LLMock } from '@copilotkit/aimock'
import { strFromU8, unzipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, type Program, startProgram, until } from './program'

declare const kestrane: Bridge

const CLAIMS = '1. 判令被告支付货款 50 万元；\n\n2. 诉讼费由被告承担。'
const FACTS =
  '双方于 2025 年 3 月签订**买卖合同**，原告已经交货。\n\n被告在对账单上盖章确认欠款，至今没有付款。\n\n违约金从逾期之日起算。'
const EVIDENCE = '买卖合同与对账单，均由原告提供。'

/** Answers every order of the feature with this system text. */
async function startService(): Promise<string> {
  const service = new LLMock({ port: 0, host: '127.0.0.1' })
  const isFor = (section: string) => ({
    systemMessage: '依据给定材料起草',
    predicate: ({ messages }: { messages: { content?: unknown }[] }) =>
      !String(messages.at(-1)?.content).includes('### claims') && String(messages.at(-1)?.content).includes(section),
  })
  service.on(isFor('### evidence'), { content: `### evidence\n${EVIDENCE}` })
  service.on(isFor('### facts'), { content: `### facts\n${FACTS}` })
  // Slow enough to be stopped in the middle of the second section.
  const draft = `### claims\n${CLAIMS}\n\n### facts\n${'原告与被告素有往来。'.repeat(400)}`
  service.on({ systemMessage: '依据给定材料起草' }, { content: draft }, { chunkSize: 10, latency: 20 })
  service.on({ systemMessage: '正在修改法律文书' }, { content: '原告交货后，被告盖章确认欠款' })
  await service.start()
  onTestFinished(() => service.stop())
  return `${service.url}/v1`
}

async function prepareDesk(program: Program, baseUrl: string): Promise<void> {
  await program.ask(async (customBaseUrl) => {
    await kestrane.setAiSettings({ provider: 'custom', customBaseUrl, model: 'test', apiKey: 'test' })
    const folder = await kestrane.createFolder({ name: '青屿建材诉临川置业' })
    const note = await kestrane.createNote({ title: '会谈', content: '对方认账。', tags: [], articleIds: [] })
    await kestrane.addFolderItem(folder.id, 'note', note.id)
  }, baseUrl)
}

/** As a hand does it, from the first letter of `start` to the last of `end`. */
function select(page: Page, start: string, end: string): Promise<void> {
  return page.evaluate(`(() => {
    function find(text) {
      const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
      while (!walker.nextNode()?.nodeValue.includes(text)) if (!walker.currentNode) throw new Error(text)
      return [walker.currentNode, walker.currentNode.nodeValue.indexOf(text)]
    }
    const [first, from] = find(${JSON.stringify(start)})
    const [last, to] = find(${JSON.stringify(end)})
    getSelection().setBaseAndExtent(first, from, last, to + ${end.length})
    last.parentElement.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }))
  })()`)
}

async function readWordText(file: string): Promise<string> {
  const xml = strFromU8(unzipSync(fs.readFileSync(file))['word/document.xml'] ?? new Uint8Array())
  return xml.replace(/<\/w:p>/g, '\n').replace(/<[^>]+>/g, '')
}

test('a draft is stopped, finished by hand and by the model, exported, and whole after a restart', async () => {
  const userDataDir = makeTemporaryFolder()
  const first = startProgram({ userDataDir })
  await prepareDesk(first, await startService())
  const page = await first.open('/drafts')
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  await page.getByLabel('补充案情要点').fill('对方在电话里承认欠款。')
  await button('开始起草').click()
  await page.getByText('原告与被告素有往来').waitFor()
  await button('【待补充：原告信息】').click()
  await page.getByLabel('原告').fill('青屿建材有限公司')
  await page.keyboard.press('Enter')
  await button('停止').click()
  await page.getByText('【待补充：证据与证据来源（未生成）】').waitFor()

  for (const section of ['证据与证据来源', '事实与理由']) {
    await button(`重新生成「${section}」`).click()
    await button('采用').click()
  }
  await page.getByText('违约金从逾期之日起算').waitFor()
  await select(page, '买卖合同', '确认欠款')
  await button('更简洁').click()
  await button('采用').click()
  await page.getByText('双方于 2025 年 3 月签订原告交货后，被告盖章确认欠款，至今没有付款。').waitFor()

  // The editor is still open when the file is written.
  await button('修改「诉讼请求」').click()
  await page.getByLabel('诉讼请求', { exact: true }).fill(`${CLAIMS}\n\n3. 判令被告承担保全费。`)
  const file = path.join(userDataDir, '起诉状.docx')
  first.answerSaveDialog(file)
  await button('导出 Word').click()
  await page.getByText('已导出：').waitFor()
  const text = await readWordText(file)
  const typed = ['原告：青屿建材有限公司', '3. 判令被告承担保全费。']
  const written = [
    '1. 判令被告支付货款 50 万元；',
    '被告盖章确认欠款，至今没有付款。',
    '违约金从逾期之日起算。',
    EVIDENCE,
  ]
  for (const words of [...typed, ...written]) expect(text).toContain(words)
  await first.quit()

  // Its window comes back with the draft open.
  const again = await startProgram({ userDataDir }).page(2)
  for (const words of ['青屿建材有限公司', '判令被告承担保全费。', '违约金从逾期之日起算。', EVIDENCE]) {
    await again.getByText(words).first().waitFor()
  }
  await again.getByRole('button', { name: '更多' }).click()
  await again.getByRole('button', { name: '重新起草…' }).click()
  expect(await again.getByLabel('补充案情要点').inputValue()).toBe('对方在电话里承认欠款。')
})

test('what is written while the program is locked, and when its window goes, is stored', async () => {
  const program = startProgram()
  await prepareDesk(program, await startService())
  await program.ask(() => kestrane.setAppLockPassword('', '1234'))
  const listDrafts = () =>
    program.ask(async () =>
      (await kestrane.listAiRecords('draft')).map(({ payload }) => (payload as { text: string }).text),
    )

  const page = await program.open('/drafts')
  await page.getByRole('button', { name: '开始起草' }).click()
  await page.getByText('原告与被告素有往来').waitFor()
  await page.getByRole('button', { name: '【待补充：被告信息】' }).click()
  await page.getByLabel('被告').fill('临川置业')
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await page.getByRole('heading', { name: 'Kestrane已锁定' }).waitFor()
  await page.getByLabel('应用锁密码').fill('1234')
  await page.keyboard.press('Enter')
  await page.getByText('被告：临川置业').waitFor()
  await until('the draft', async () => (await listDrafts())[0]?.includes('被告：临川置业'))

  await page.getByRole('button', { name: '【待补充：签名】' }).click()
  await page.getByLabel('具状人').fill('陈知远')
  await page.getByRole('button', { name: '【待补充：受诉法院】' }).click()
  await page.getByLabel('此致').fill('云州市江北区人民法院')
  program.control({ do: 'close', window: 2 })
  const words = ['具状人：陈知远', '此致：云州市江北区人民法院']
  await until('the last words', async () => {
    const [text] = await listDrafts()
    return words.every((line) => text?.includes(line))
  })
  expect(await listDrafts()).toHaveLength(1)
})
