import { expect, test } from 'vitest'
import { markdownToNoteDoc } from '../../../shared/notes/noteDocument'
import { noteEditorDoc } from './noteExtensions'

const paragraph = { type: 'paragraph', content: [{ type: 'text', text: '违约金' }] }
const write = (...content: unknown[]) => JSON.stringify({ type: 'doc', content })

test('a document that this editor does not know whole opens from its Markdown, never as an empty page', () => {
  const link = { ...paragraph, content: [{ type: 'text', text: '违约金', marks: [{ type: 'highlight' }] }] }
  for (const rich of [null, '{', write(link), write({ type: 'taskList' }), write({ type: 'text', text: '裸文字' })]) {
    expect(noteEditorDoc(rich, '**违约金**')).toEqual(markdownToNoteDoc('**违约金**'))
  }
})

test('an older image keeps its width and loses its styles', () => {
  const image = { src: 'kestrane-att://a', alt: '收据', containerStyle: 'width: 1200px; background: url(x)' }
  expect(noteEditorDoc(write(paragraph, { type: 'image', attrs: image }), '')).toEqual({
    type: 'doc',
    content: [paragraph, { type: 'imageResize', attrs: { src: 'kestrane-att://a', alt: '收据', width: 960 } }],
  })
})
