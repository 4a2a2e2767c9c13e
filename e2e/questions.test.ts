// A lawyer asks about the law, reads on while the answer is written, and finds it stored; and takes notes into a case. The
// model service answers by a script.

import { LLMock } from '@copilotkit/aimock'
import { expect, onTestFinished } from 'vitest'
import type { Bridge } from '../shared/operations'
import { type Program, test } from './program'

/**
 * A type without a value: the name exists where program.ask runs its callbacks, not in this
 * module. So what a callback needs from here goes in as a further argument, as with the service's
 * address below.
 */
declare const kestrane: Bridge

/**
 * Cites material 1, which is found, and material 9, which isn't. The tests count on both: one
 * cited material, and a 【材料9】 that stays as plain text.
 */
const ANSWER =
  '**结论**：出租人应当退还押金【材料1】。\n\n**法律依据**：见《住房租赁条例》【材料9】。\n\n**实务提示**：保留维修凭据。'
/**
 * 60 sentences of 14 characters and a mark of 7 make 847 characters. In pieces of 10, 20 ms apart,
 * that is about 85 pieces and 1.7 seconds. The citation stands at the very end and names two
 * materials in one bracket.
 */
const MORE = `${'押金应当在约定的期限内退还。'.repeat(60)}【材料2、1】`

async function connectService(program: Program) {
  const service = new LLMock({ port: 0, host: '127.0.0.1' })
  // The first quote holds its whole date, the second just a weekday, so 2026-03-18 rests on the
  // model's word alone. The case test expects the first to be taken and the second to be left to
  // the lawyer.
  const anchors = [
    { type: 'judgment_served', date: '2026-03-06', quote: '2026年3月6日收到判决书' },
    { type: 'hearing', date: '2026-03-18', quote: '下周三执行听证' },
  ]
  // Matched by the system message, unlike the replies below, which go by the user's.
  service.on(
    { systemMessage: '办案记录' },
    { content: JSON.stringify({ narrative: { 争议焦点: '押金是否退还' }, anchors }) },
  )
  // This reply and the next are JSON for the steps around the search: the words to look for, and
  // that what was found is enough.
  service.on({ userMessage: '请为下面的问题' }, { content: '{"keywords":["押金"],"articles":[]}' })
  service.on({ userMessage: '已检索到的材料' }, { content: '{"sufficient":true}' })
  // Slow enough to leave the page meanwhile.
  service.on({ userMessage: /可用材料.*讲得更详细/s }, { content: MORE }, { chunkSize: 10, latency: 20 })
  // Has to stay behind the narrower pattern above, since the first match answers. A prompt with
  // 讲得更详细 after its materials gets MORE, another gets ANSWER.
  service.on({ userMessage: '可用材料' }, { content: ANSWER })
  await service.start()
  // Runs when the test ends, passed or failed, so no test has to stop the service itself.
  onTestFinished(() => service.stop())
  await program.ask(async (customBaseUrl) => {
    await kestrane.setAiSettings({ provider: 'custom', customBaseUrl, model: 'test', apiKey: 'test' })
  }, `${service.url}/v1`)
  return service
}

test('a question, a follow-up, a cited article in mid-answer, and one stored answer each', async ({ program }) => {
  const service = await connectService(program)
  const page = await program.open('/qa')
  await page.getByLabel('输入法律问题').fill('租期满了，押金要退吗？')
  await page.keyboard.press('Enter')
  await page.getByText('回答引用了 1 条材料').waitFor()
  // There is no ninth material.
  await page.getByText('【材料9】').waitFor()
  await page.getByRole('button', { name: '存为笔记' }).click()
  await page.getByText('已存为笔记').waitFor()

  await page.getByLabel('输入法律问题').fill('讲得更详细一些')
  await page.keyboard.press('Enter')
  // These words open the long answer, so the press on a source below comes while the rest is still
  // being written.
  await page.getByText('押金应当在约定的期限内退还').waitFor()
  await page.getByRole('button', { name: '来源 1' }).click()
  await page.waitForURL(/article/)
  const readQuestions = () => program.ask(async () => (await kestrane.listAiRecords('qa')).map(({ title }) => title))
  // Counted while the page shows the article: the second answer must be finished and stored
  // without its own page.
  await expect.poll(readQuestions, { timeout: 60_000 }).toHaveLength(2)
  await page.getByRole('button', { name: '后退' }).click()
  await page.getByText('回答引用了 2 条材料').waitFor()
  // Once, though the question is known both from the running conversation and from the stored
  // record.
  expect(await page.getByText('讲得更详细一些').count()).toBe(1)
  expect(await readQuestions()).toEqual(['讲得更详细一些', '租期满了，押金要退吗？'])
  // The last request is the one for the follow-up. It must carry the first answer without its
  // marks: 押金【材料1】。 has become 押金。 there.
  const followUp = JSON.stringify(service.getRequests().at(-1)?.body)
  expect(followUp).toContain('出租人应当退还押金。')
  // One linked article, since material 9 leads nowhere.
  const [note] = await program.ask(() => kestrane.listNotes())
  expect(note).toMatchObject({ title: '[法库问答] 租期满了，押金要退吗？', linkedArticleIds: [expect.any(String)] })
})

test('a page that loads again in mid-answer shows the answer, which is stored once', async ({ program }) => {
  await connectService(program)
  const page = await program.open('/qa')
  await page.getByLabel('输入法律问题').fill('押金的事，讲得更详细一些')
  await page.keyboard.press('Enter')
  // The stop button shows that the answer is under way; the reload has to fall into that time.
  await page.getByRole('button', { name: '停止' }).waitFor()
  await page.reload()
  const readQuestions = () => program.ask(async () => (await kestrane.listAiRecords('qa')).map(({ title }) => title))
  const isAsked = (title: string) => title.startsWith('押金的事')
  await expect.poll(async () => (await readQuestions()).filter(isAsked), { timeout: 60_000 }).toHaveLength(1)
  // The button to ask is back, so the page that was loaded again knows that the answer has ended.
  await page.getByRole('button', { name: '提问' }).waitFor()
  await page.getByText('押金的事，讲得更详细一些', { exact: true }).first().waitFor()
  expect(await page.getByLabel('输入法律问题').inputValue()).toBe('')
})

test('beside an article the question is about that article', async ({ program }) => {
  await connectService(program)
  const page = await program.open('/article/demo-housing-rental-0007?panel=ai')
  await page.getByRole('button', { name: '这一条怎么理解？' }).click()
  await page.getByText(/^关于《.*》第七条：这一条怎么理解？/).waitFor()
  await page.getByText('依据材料').waitFor()
  const [record] = await program.ask(() => kestrane.listAiRecords('qa', 1))
  const articleId = 'demo-housing-rental-0007'
  // The article itself is expected as material 1, and the scripted answer cites 【材料1】, hence
  // cited.
  const first = expect.objectContaining({ ref: 1, targetId: articleId, cited: true })
  expect(record?.payload).toMatchObject({ articleId, sources: expect.arrayContaining([first]) })
})

test('a pasted chat gives a case its facts and its deadline', async ({ program }) => {
  await connectService(program)
  const id = await program.ask(async () => {
    const matter = await kestrane.createFolder({ name: '押金案' })
    // A hearing that the case already has. The pasted notes bring another, so the message at the
    // end must speak of the new one.
    await kestrane.addFolderAnchor(matter.id, { anchorType: 'hearing', date: '2026-01-15' })
    return matter.id
  })
  const page = await program.open(`/folder/${id}?tab=records`)
  await page.getByRole('button', { name: /粘贴速记/ }).click()
  await page.getByLabel('速记内容').fill('客户2026年3月6日收到判决书，押金20万元，电话13800138000。下周三执行听证。')
  await page.getByRole('button', { name: '整理' }).click()
  // Leaves four entries ticked. The choice has to outlast the closed dialog, or the button below
  // would not say 4.
  await page.getByLabel(/联系电话：13800138000/).uncheck()
  // Whoever closes the dialog by mistake finds it as it was.
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: /粘贴速记/ }).click()
  await page.getByRole('button', { name: '存入案件夹（4）' }).click()
  // The case has the earlier hearing, not this one, whose date the notes don't tell.
  await page.getByText('已存入 4 条和原文。算出的期限已经过去，请核对日期。开庭的日期没有收进来，请手工填').waitFor()
  await page.getByRole('tab', { name: /期限与日程/ }).click()
  await page.getByText('民事一审判决上诉期').waitFor()
  // The unticked telephone number is missing here, 20万元 has become 200000元, and the issue comes
  // from the scripted narrative.
  const { facts } = await program.ask((folderId) => kestrane.getFolderDetail(folderId), id)
  expect(facts.map(({ field, value }) => [field, value])).toEqual([
    ['日期', '2026-03-06'],
    ['涉案金额', '200000元'],
    ['争议焦点', '押金是否退还'],
  ])
})
