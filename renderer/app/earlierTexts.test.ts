import { expect, test, vi } from 'vitest'
import { moveEarlierTexts } from './earlierTexts'
import { stubBridge } from './testBridge'

test('what an earlier version kept in the page moves to where it is looked for now', async () => {
  stubBridge({})
  const rich = JSON.stringify({ type: 'doc', content: [{ type: 'paragraph' }] })
  localStorage.setItem(
    'kestrane-note-draft-standalone',
    JSON.stringify({ title: '会谈', tags: '', markdown: '', rich }),
  )
  localStorage.setItem(
    'kestrane-note-draft-law-1',
    JSON.stringify({ title: '', tags: 'a', markdown: '定金', rich: null }),
  )
  localStorage.setItem('kestrane-case-reference-draft-n', '买卖合同案')
  localStorage.setItem('kestrane-unsaved-draft-1', '{"title":"起诉状"}')
  localStorage.setItem('kestrane-theme-mode', 'dark')
  moveEarlierTexts()
  await vi.waitFor(() => expect(Object.keys(localStorage)).toEqual(['kestrane-theme-mode']))
  const texts = await kestrane.takeAllTyped('', [])
  expect(Object.fromEntries(texts.map(({ place, value }) => [place, value]))).toMatchObject({
    'note ': { title: '会谈', doc: JSON.parse(rich) },
    'note law-1': { tags: 'a', doc: { content: [{ content: [{ text: '定金' }] }] } },
    'case-reference n': '买卖合同案',
    'unsaved draft-1': { title: '起诉状' },
  })
})
