// Several files dropped at once: each is looked at by itself, and the user can leave the rest.

import { fireEvent, render, screen } from '@testing-library/react'
import { Activity } from 'react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { LawImportInput, LawImportPreview } from '../../../shared/corpus/lawImport'
import { stubBridge } from '../../app/testBridge'
import { useAppStore } from '../../base/store'
import { LawLibraryPage } from '../LawLibraryPage'

const article = { articleNumber: 577, displayNumber: '第五百七十七条', path: [], text: '违约责任。', order: 1 }
const preview: LawImportPreview = {
  filePath: '',
  fileName: '民法典.docx',
  format: 'docx',
  meta: {
    title: '民法典',
    officialId: '',
    category: '法律',
    issuingAuthority: '',
    promulgationDate: '',
    effectiveDate: '',
    status: 'effective',
  },
  existingLawId: 'civil-code',
  existingDiff: { addedArticleCount: 1, updatedArticleCount: 2, missingArticleCount: 0 },
  sections: [],
  articles: [{ ...article, articleNumber: 1, displayNumber: '第一条', text: '立法目的。' }, article],
  warnings: [
    { message: '有 1 个条号未识别到', suggestion: '', articleRefs: [{ articleNumber: 577, label: '第五百七十七条' }] },
  ],
}

function drop(...paths: string[]): void {
  const files = paths.map((path) => ({ path }))
  fireEvent.drop(screen.getByRole('heading', { name: '国家法律法规库' }), { dataTransfer: { types: ['Files'], files } })
}
const lastToast = () => useAppStore.getState().toasts.at(-1)?.message

test('files are previewed one by one, stored as the user confirmed, and the rest can be left', async () => {
  const commitLawImport = vi.fn(async (_input: LawImportInput) => ({
    lawId: 'civil-code',
    articleCount: 2,
    sectionCount: 0,
    addedArticleCount: 1,
    updatedArticleCount: 2,
    missingArticleCount: 0,
    hadArticles: true,
  }))
  stubBridge({
    getPathForFile: (file) => (file as { path: string }).path,
    getAppLockStatus: async () => ({ enabled: false, locked: false, idleMinutes: 0 }),
    listLaws: async () => [],
    previewLawImport: async (path = '') =>
      path.includes('坏')
        ? { status: 'failed', message: '读不开' }
        : { status: 'ok', preview: { ...preview, filePath: path } },
    commitLawImport,
  })
  Element.prototype.scrollIntoView = vi.fn()
  render(<LawLibraryPage />, { wrapper: MemoryRouter })
  drop('/坏.pdf', '/一.docx', '/二.docx', '/三.docx')
  await screen.findByText(/识别出 2 条法条、0 个章节 · 队列中还有 2 个文件待导入/)
  expect(lastToast()).toBe('坏.pdf：读不开')

  fireEvent.click(screen.getByTitle('在条文预览中查看'))
  expect(screen.getByText('违约责任。')).toBeTruthy()
  expect(screen.getByText(/匹配 1 \/ 2 条/)).toBeTruthy()
  fireEvent.click(screen.getByRole('radio', { name: /另存为新法规/ }))
  fireEvent.change(screen.getByLabelText('法规名称'), { target: { value: ' 民法典（试行） ' } })
  fireEvent.click(screen.getByRole('button', { name: '确认导入 2 条' }))
  await screen.findByText('《民法典（试行）》已导入本地法律库')
  expect(commitLawImport.mock.lastCall?.[0]).toMatchObject({ lawId: null, articles: preview.articles })

  fireEvent.click(screen.getByRole('button', { name: '继续导入下一个（还剩 2 个）' }))
  fireEvent.click(await screen.findByRole('button', { name: '停止批量导入（含后续 1 个）' }))
  expect(lastToast()).toBe('已停止批量导入，跳过了 2 个文件')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a lock in the middle of the queue costs no file', async () => {
  let locked = false
  stubBridge({
    getPathForFile: (file) => (file as { path: string }).path,
    getAppLockStatus: async () => ({ enabled: true, locked, idleMinutes: 0 }),
    listLaws: async () => [],
    async previewLawImport(path = '') {
      if (locked) throw new Error('Kestrane已锁定，请先解锁')
      if (!path.includes('坏')) return { status: 'ok', preview: { ...preview, filePath: path } }
      locked = true
      return { status: 'failed', message: '读不开' }
    },
  })
  const page = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <LawLibraryPage />
    </Activity>
  )
  const { rerender } = render(page('visible'), { wrapper: MemoryRouter })
  drop('/坏.pdf', '/一.docx', '/二.docx')
  await vi.waitFor(() => expect(lastToast()).toBe('坏.pdf：读不开'))
  rerender(page('hidden'))
  await new Promise((resolve) => setTimeout(resolve))
  locked = false
  rerender(page('visible'))
  await screen.findByText(/队列中还有 1 个文件待导入/)
})
