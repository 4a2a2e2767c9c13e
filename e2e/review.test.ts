// Contract review as a lawyer sees it, with a model service that follows a script.

import { LLMock } from '@copilotkit/aimock'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { type Program, startProgram, until } from './program'

/**
 * Here it is also used in page.evaluate, as the windows of the program have the bridge too.
 */
declare const kestrane: Bridge

/**
 * The reply of a section with nothing to object to. It is still a complete answer, unlike LOST,
 * which is a failed request.
 */
const NOTHING = { content: '{"findings":[]}' }
const LOST = { error: { message: 'down' }, status: 500 }
const PROBATION = {
  clauseIndex: 1,
  severity: 'high',
  title: '试用期超过法定上限',
  analysis: '两年期的合同，试用期不得超过两个月。',
  originalText: '其中试用期八个月',
  suggestedText: '其中试用期两个月',
}

/** Each section is known by the first point of its checklist. */
async function openReview(script: Record<string, object>, firstWordMs = 1): Promise<{ program: Program; page: Page }> {
  // Port 0 lets the system choose a free port, so the tests don't compete for one.
  const service = new LLMock({ port: 0, host: '127.0.0.1' })
  // The time before the first word, in milliseconds. It gives a test room to act while the model
  // is still silent.
  const pace = { streamingProfile: { ttft: firstWordMs } }
  // The scripted sections are entered before the general reply below, which would otherwise answer
  // for them as well.
  for (const [title, answer] of Object.entries(script)) service.onMessage(`清单：\n- ${title}`, answer, pace)
  service.onMessage('审查要求', NOTHING, pace)
  await service.start()
  onTestFinished(() => service.stop())
  const program = startProgram()
  // The model is set before the page opens, so the review finds it from the start.
  await program.ask(
    (customBaseUrl) => kestrane.setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'k', model: 'test-model' }),
    `${service.url.replace('localhost', '127.0.0.1')}/v1`,
  )
  const page = await program.open('/review')
  await page.getByRole('button', { name: '用样例合同试一试' }).click()
  await page.getByText('已解析 7 个条款（含合同头部）').waitFor()
  return { program, page }
}

const start = (page: Page) => page.getByRole('button', { name: '开始审查' }).click()
/**
 * Counts inside the callback, so a number comes back and not the whole reports.
 */
const countRecords = (program: Program) =>
  program.ask(() => kestrane.listAiRecords('review').then((records) => records.length))

test('what the rules find stands on the page at once, and the finished report is archived with each change', async () => {
  const { program, page } = await openReview(
    { 合同期限与类型: { content: JSON.stringify({ findings: [PROBATION] }) } },
    2000,
  )
  await start(page)
  // The model is silent for 2000 ms, so what shows up before that comes from the rules.
  await page.getByText('条款编号跳号').waitFor()
  // The model hasn't said a word yet.
  expect(await page.getByRole('button', { name: '停止审查' }).isVisible()).toBe(true)

  const finding = page.getByRole('article').filter({ hasText: PROBATION.title })
  await finding.hover()
  await finding.getByRole('button', { name: '不采纳这条意见' }).click()
  await page.getByText('不采纳 1 条（未列入）').waitFor()
  // Leaves the report and opens it again: the refused finding must come from the archive, not from
  // what the page remembers.
  await page.getByRole('button', { name: '更换文件' }).click()
  await page.getByRole('button', { name: '样例劳动合同.docx' }).click()
  await page.getByText('不采纳 1 条（未列入）').waitFor()
  // The refusal has changed the record and not added a second one.
  expect(await countRecords(program)).toBe(1)
})

test('a report that lacks a section says so', async () => {
  const { page } = await openReview({ 合同期限与类型: LOST })
  await start(page)
  // One failed section doesn't end the review; the others are finished and the gap is named, by
  // the first of its five points.
  await page.getByText('审查只完成了一部分：有 1 节没有审查完').waitFor()
  await page.getByText('有 1 节没有审查完：合同期限与类型等 5 项').waitFor()
})

test('a stopped review leaves no report', async () => {
  // With 20 seconds before the first word, the stop surely comes before any answer.
  const { program, page } = await openReview({}, 20_000)
  await start(page)
  await page.getByText('条款编号跳号').waitFor()
  await page.getByRole('button', { name: '停止审查' }).click()
  await page.getByRole('button', { name: '开始审查' }).waitFor()
  // The run is marked as canceled some time after the page has changed. A count of 0 means
  // something only after that, since a late report could still arrive before.
  await until('the end of its trail', async () => {
    const [run] = await program.ask(() => kestrane.listAgentRuns())
    return run?.status === 'canceled'
  })
  expect(await countRecords(program)).toBe(0)
})

test('a review that ends under the lock is archived once, after the unlock', async () => {
  const { program, page } = await openReview({}, 1500)
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  await start(page)
  await page.getByText('条款编号跳号').waitFor()
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  const password = page.getByLabel('应用锁密码')
  await password.waitFor()
  // The first words are due after 1500 ms. Twice that leaves the review time to end while the lock
  // is still on.
  await new Promise((resolve) => setTimeout(resolve, 3000))
  await password.fill('1234')
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: '审查报告' }).waitFor()
  // Polled, because the record may be written somewhat after the report is shown.
  await until('the record', async () => (await countRecords(program)) === 1)
  await page.getByRole('button', { name: '补充一条我自己的意见' }).click()
  // Typed to whatever has the focus, so the new entry must take it by itself.
  await page.keyboard.type('缺少送达地址')
  await page.getByRole('button', { name: '保存修改' }).click()
  await page.getByText('律师补充 1 条').waitFor()
  expect(await countRecords(program)).toBe(1)
})

test('a review whose window is closed goes on, and two windows change its report side by side', async () => {
  const { program, page } = await openReview({}, 1500)
  // Opened before the review starts, so that the program still has windows when the first one
  // closes.
  const others = [await program.open('/review'), await program.open('/review')]
  await start(page)
  // The review must be running before its window goes.
  await page.getByText('条款编号跳号').waitFor()
  await page.close()
  const titles = ['日期不存在', '大小写金额不一致']
  const finding = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
  for (const other of others) await other.getByRole('button', { name: '样例劳动合同.docx' }).click()
  // Each window refuses another finding: the first 日期不存在, the second 大小写金额不一致.
  for (const [index, other] of others.entries()) {
    await finding(other, titles[index] ?? '').hover()
    await finding(other, titles[index] ?? '')
      .getByRole('button', { name: '不采纳这条意见' })
      .click()
  }
  // Both must show 2, so each has learned of the change made in the other.
  for (const other of others) await other.getByText('不采纳 2 条（未列入）').waitFor()
  const [record] = await program.ask(() => kestrane.listAiRecords('review'))
  // Counts the key in the stored report. If one window had written its own copy over the other's,
  // it would be there once.
  expect(JSON.stringify(record?.payload).match(/"dismissed"/g)).toHaveLength(2)
})
