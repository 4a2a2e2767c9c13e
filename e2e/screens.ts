// The screens to photograph, a line each. All of them show the same desk, and what their own lines add to it.

import type { Page } from 'playwright-core'
import type { Bridge } from '../shared/operations'

/**
 * Each entry pairs a picture's name with a route and perhaps a last action on the opened page.
 * Route functions run inside a page, where they store records through the bridge and return the
 * route that shows them, so they can use only `kestrane` and values of their own. Act functions
 * run on the test's side and drive a Playwright page. screenshots.ts calls fillDesk first, then
 * the chosen route functions one by one, and opens the pages only afterwards. All of them write to
 * one program, so what a route function stores can also show in other pictures.
 */
declare const kestrane: Bridge

/**
 * The name is also the key under which screenshots.ts keeps the prepared route, so two screens
 * with one name would share the later route.
 */
export type Screen = {
  name: string
  /** Or a function that runs in a page, adds what the screen is to show, and answers its route. */
  route: string | (() => Promise<string>)
  /** Brings the page to the state to show. */
  act?: (page: Page) => Promise<void>
}

/**
 * Only the chosen screens have their route functions run, which changes what the others show: the
 * pattern "draft" picks both `drafts` and `draft`, so the list is photographed with storeDraft's
 * record in it, while "drafts" picks the list alone.
 */
export const screens: Screen[] = [
  { name: 'dashboard', route: '/' },
  { name: 'palette', route: '/', act: (page) => searchFor(page, '违约金') },
  { name: 'law-library', route: '/laws' },
  { name: 'law-downloads', route: '/laws?view=downloads' },
  { name: 'cases', route: '/cases' },
  { name: 'cases-gazette', route: '/cases?tab=gazette' },
  { name: 'case', route: '/case/demo-guiding-9001' },
  { name: 'gazette-case', route: '/gazette-case/demo-gazette-2025-1' },
  { name: 'search', route: '/search?q=押金' },
  { name: 'search-facts', route: '/search', act: searchByFacts },
  { name: 'compare', route: '/compare?left=demo-house-leasing-2009&right=demo-housing-rental', act: pressArticle },
  {
    name: 'review',
    route: addReview,
    // The button carries the file name that addReview stores, so the two strings must stay equal
    // or the click finds nothing.
    act: (page) => page.getByRole('button', { name: '预拌混凝土买卖合同.docx' }).click(),
  },
  { name: 'settings-account', route: '/settings?tab=account' },
  { name: 'settings-general', route: '/settings' },
  { name: 'settings-ai', route: '/settings?tab=ai' },
  { name: 'settings-privacy', route: '/settings?tab=privacy' },
  { name: 'settings-data', route: '/settings?tab=data' },
  { name: 'court-form', route: openCourtForm },
  { name: 'drafts', route: '/drafts' },
  { name: 'draft', route: storeDraft },
  { name: 'digest', route: '/digest' },
  { name: 'question', route: storeAnswer },
  { name: 'article-question', route: '/article/demo-housing-rental-0007?panel=ai' },
  { name: 'quick-notes', route: storeFolder, act: (page) => page.getByRole('button', { name: /粘贴速记/ }).click() },
  { name: 'reference-sites', route: '/', act: (page) => page.getByRole('button', { name: '常用网站' }).click() },
]

async function storeFolder(): Promise<string> {
  return `/folder/${(await kestrane.createFolder({ name: '顾某押金纠纷' })).id}`
}

async function storeAnswer(): Promise<string> {
  // The sources quote what the database holds for these two ids. The answer's markers 【材料1】 and
  // 【材料2】 count from 1, hence `index + 1` below: the first article returned becomes ref 1.
  const articles = await kestrane.listArticlesByIds(['demo-housing-rental-0007', 'demo-housing-rental-7001'])
  const question = '租期满了，房东以墙面有划痕为由不退押金，怎么办？'
  await kestrane.saveAiRecord('qa', question, {
    question,
    answeredAt: new Date().toISOString(),
    model: 'qwen-plus',
    answer:
      '**结论**：可以要求退还押金【材料1】。\n\n**法律依据**：出租人要扣除费用的，应当说明理由并提供凭据【材料2】。\n\n**实务提示**：退租时拍照，请对方在交接单上签字。',
    sources: articles.map(({ id, lawTitle, displayNumber, text }, index) => {
      const label = `《${lawTitle}》${displayNumber}`
      return { kind: 'article', targetId: id, label, excerpt: text, ref: index + 1, cited: true }
    }),
    searchRounds: [{ keywords: ['押金', '退还'], addedCount: articles.length }],
    followUpChips: ['相关的法条依据有哪些？', '实务中法院一般怎么认定？'],
  })
  return '/qa'
}

async function openCourtForm(): Promise<string> {
  const { id } = await kestrane.createFolder({ name: '周某诉临川置业' })
  await kestrane.addFolderSubject(id, { value: '周明', role: '原告' })
  await kestrane.addFolderSubject(id, { value: '临川置业有限公司', role: '被告' })
  // Encoding keeps the Chinese title with its full-width brackets one path segment, and the
  // folder's id ties the form to the two parties just added.
  return `/forms/${encodeURIComponent('民事起诉状（买卖合同纠纷）')}?folder=${id}`
}

async function searchFor(page: Page, query: string): Promise<void> {
  await page.keyboard.press('Control+k')
  // Inserts the text as one input event without key presses, into whatever has the focus, so the
  // shortcut must have opened the palette first.
  await page.keyboard.insertText(query)
  await page.getByRole('option').first().waitFor()
}

async function storeDraft(): Promise<string> {
  const edits = {
    sections: {
      claims: '1. 判令被告支付货款 1,286,400 元及逾期付款违约金；\n\n2. 诉讼费由被告承担。',
      facts: '2025 年 9 月，被告在对账单上**盖章确认欠款**，至今没有付款。违约金的数额为【待补充：金额】。',
    },
    blanks: { plaintiff: '青屿建材有限公司，法定代表人陈知远' },
  }
  const folderName = '青屿建材诉临川置业买卖合同纠纷'
  const payload = { folderName, docType: 'complaint', text: '', edits }
  const { id } = await kestrane.saveAiRecord('draft', `民事起诉状 · ${folderName}`, payload)
  return `/drafts?draft=${id}`
}

async function pressArticle(page: Page): Promise<void> {
  // Without `exact`, longer names that contain 第三条 would match too, and without `first` Playwright
  // refuses to click when several buttons match.
  await page.getByRole('button', { name: '第三条', exact: true }).first().click()
}

async function searchByFacts(page: Page): Promise<void> {
  await page.getByRole('button', { name: '案情检索' }).click()
  await page.getByLabel('案情描述').fill('租期届满后出租人扣除押金，但没有提供维修凭据。')
  await page.getByRole('button', { name: '分析并检索' }).click()
  // The click only starts the work; this notice marks that the search has been made and can be
  // photographed.
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
}

async function addReview(): Promise<string> {
  // Replaces the provider that fillDesk has set, for the whole program and not just for this
  // screen.
  await kestrane.setAiSettings({ provider: 'custom', customBaseUrl: 'http://127.0.0.1:9/v1', apiKey: 'k', model: 'm' })
  const place = { id: 'a', source: 'ai', clauseIndex: 1, clauseHeading: '第七条 付款方式', severity: 'high' }
  const finding = {
    ...place,
    title: '付款以业主拨款为条件，可能长期收不到款',
    analysis: '买方把上游不付款的风险转给了卖方，付款时间也无法确定。',
    originalText: '买方应于收到业主拨付的相应工程款后三十日内支付货款。',
    suggestedText: '买方应于双方确认当月结算金额之日起三十日内支付该月货款。',
    lawRefs: [{ lawTitle: '中华人民共和国民法典', displayNumber: '第六百二十八条', articleId: null }],
  }
  const fileName = '预拌混凝土买卖合同.docx'
  // Plain text that is not computed from the finding: one finding of severity `high` makes 1 in
  // all, 1 high, 0 medium and 0 low. Change them together.
  const summary = '共提出 1 条审查意见：高风险 1 条、中风险 0 条、低风险 0 条。'
  await kestrane.saveAiRecord('review', fileName, { fileName, summary, findings: [finding] })
  return '/review'
}

/** Runs in the page: a lawyer's ordinary week. */
export async function fillDesk(): Promise<void> {
  // Dates are relative to the day of the run, so deadlines keep their distance from today. The
  // first ten characters of the ISO string are the UTC date: -12 on 20 March gives 8 March.
  const dayFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
  const sale = await kestrane.createFolder({ name: '青屿建材诉临川置业买卖合同纠纷', description: '一审，代理原告' })
  const labour = await kestrane.createFolder({ name: '周某劳动争议仲裁' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'judgment_served', date: dayFromNow(-12), basis: '送达回证' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'evidence_period_start', date: dayFromNow(-16) })
  await kestrane.addFolderAnchor(labour.id, { anchorType: 'labor_right_known', date: dayFromNow(-345) })
  await kestrane.setAiSettings({ provider: 'qwen', apiKey: 'sk-0' })
  // With an empty library `law` is undefined and `articles` is empty; the loops over articles then
  // do nothing, and the notes are stored without a linked article.
  const [law] = await kestrane.listLaws()
  const articles = law ? await kestrane.listArticles(law.id) : []
  for (const article of articles.slice(0, 4)) await kestrane.getArticle(article.id)
  const notes = [
    {
      title: '违约金调整的举证',
      content: '主张违约金**过分高于**损失的，由违约方举证。\n\n- 实际损失\n- 合同履行情况',
    },
    { title: '', content: '可得利益以订立合同时能够预见的为限。' },
  ]
  for (const note of notes) {
    await kestrane.createNote({ ...note, tags: ['合同'], articleIds: articles.slice(0, 1).map(({ id }) => id) })
  }
  for (const article of articles.slice(0, 2)) await kestrane.addFolderItem(sale.id, 'article', article.id)
}
