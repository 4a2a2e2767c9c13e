import { generateJSON } from '@tiptap/core'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { markdownToNoteDoc, type NoteDoc } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import { NoteContentView } from '../NoteContentView'
import { noteEditorDoc, noteExtensions } from './noteExtensions'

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

test('what is copied from a note comes into another one as it stood', () => {
  const content = '1. 请求\n  1. 医疗费\n2. **依据**\n> <c red>~~旧法~~</c> <u>新法</u>\n![](kestrane-att://a1 =320x)'
  const copied = renderToStaticMarkup(createElement(NoteContentView, { content }))
  expect(noteDocToMarkdown(generateJSON(copied, noteExtensions) as NoteDoc)).toBe(content)
})
