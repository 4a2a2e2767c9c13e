// The screens to photograph, a line each. All of them show the same desk, and what their own lines add to it.

import type { Page } from 'playwright-core'
import type { Bridge } from '../shared/operations'

declare const kestrane: Bridge

export type Screen = {
  name: string
  /** Or a function that runs in a page, adds what the screen is to show, and answers its route. */
  route: string | (() => Promise<string>)
  /** Brings the page to the state to show. */
  act?: (page: Page) => Promise<void>
}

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
  { name: 'settings-general', route: '/settings' },
  { name: 'settings-ai', route: '/settings?tab=ai' },
  { name: 'settings-privacy', route: '/settings?tab=privacy' },
  { name: 'settings-data', route: '/settings?tab=data' },
  { name: 'court-form', route: openCourtForm },
  { name: 'drafts', route: '/drafts' },
  { name: 'draft', route: storeDraft },
  { name: 'digest', route: '/digest' },
  { name: 'reference-sites', route: '/', act: (page) => page.getByRole('button', { name: '常用网站' }).click() },
]

async function openCourtForm(): Promise<string> {
  const { id } = await kestrane.createFolder({ name: '周某诉临川置业' })
  await kestrane.addFolderSubject(id, { value: '周明', role: '原告' })
  await kestrane.addFolderSubject(id, { value: '临川置业有限公司', role: '被告' })
  return `/forms/${encodeURIComponent('民事起诉状（买卖合同纠纷）')}?folder=${id}`
}

async function searchFor(page: Page, query: string): Promise<void> {
  await page.keyboard.press('Control+k')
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
  await page.getByRole('button', { name: '第三条', exact: true }).first().click()
}

async function searchByFacts(page: Page): Promise<void> {
  await page.getByRole('button', { name: '案情检索' }).click()
  await page.getByLabel('案情描述').fill('租期届满后出租人扣除押金，但没有提供维修凭据。')
  await page.getByRole('button', { name: '分析并检索' }).click()
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
}

/** Runs in the page: a lawyer's ordinary week. */
export async function fillDesk(): Promise<void> {
  const dayFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
  const sale = await kestrane.createFolder({ name: '青屿建材诉临川置业买卖合同纠纷', description: '一审，代理原告' })
  const labour = await kestrane.createFolder({ name: '周某劳动争议仲裁' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'judgment_served', date: dayFromNow(-12), basis: '送达回证' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'evidence_period_start', date: dayFromNow(-16) })
  await kestrane.addFolderAnchor(labour.id, { anchorType: 'labor_right_known', date: dayFromNow(-345) })
  await kestrane.setAiSettings({ provider: 'qwen', apiKey: 'sk-0' })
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
