/*
 * Checks how a note's document is read from stored JSON, built from Markdown, turned into plain
 * text and tested for content. The cases share no state, so each can be read and changed alone.
 * Documents are written out as literals where the exact shape matters, and come from
 * markdownToNoteDoc where any document with an image or a word will do.
 */
import { expect, test } from 'vitest'
import { hasImageNode, isNoteDocEmpty, markdownToNoteDoc, noteDocToPlainText, parseNoteDoc } from './noteDocument'

test('a stored text that is no document gives none', () => {
  // Nothing stored, broken JSON, JSON of another kind, a type that is no string, and damage below
  // a sound root.
  const texts = [null, '', '{"type":', 'null', '[]', '3', '"doc"', '{"type":3}', '{"type":"doc","content":[null]}']
  expect(texts.map(parseNoteDoc)).toEqual(texts.map(() => null))
  expect(parseNoteDoc('{"type":"paragraph"}')).toEqual({ type: 'paragraph' })
})

test('old underlines get their current name, and all else stays', () => {
  // The word noteUnderline is also the text itself, and the attributes are ones the reader doesn't
  // use: neither may change.
  const stored = {
    type: 'doc',
    attrs: { version: 2 },
    content: [
      {
        type: 'heading',
        content: [{ type: 'text', text: 'noteUnderline', marks: [{ type: 'noteUnderline', attrs: { a: 1 } }] }],
      },
    ],
  }
  const text = JSON.stringify(stored)
  // Compared as strings, so the order of the keys counts too. The pattern includes "type": and
  // therefore passes over the text of the same wording.
  expect(JSON.stringify(parseNoteDoc(text))).toBe(text.replace('"type":"noteUnderline"', '"type":"underline"'))
})

test('Markdown becomes the document that the editor would hold', () => {
  const markdown =
    '**<c blue>重点</c>**\n> 引文\n- 一\n3. 三\n![收据](kestrane-att://a1 =320x)\n![](kestrane-att://b2)\n'
  const paragraph = (text: string) => ({ type: 'paragraph', content: [{ type: 'text', text }] })
  // The colour comes last, because makeTextNode adds it behind the other marks.
  const marks = [{ type: 'bold' }, { type: 'noteColor', attrs: { color: 'blue' } }]
  // The strict comparison tells an absent key from an undefined one: the second image must have no
  // width at all, and the empty paragraph behind the last line break no content.
  expect(markdownToNoteDoc(markdown)).toStrictEqual({
    type: 'doc',
    content: [
      { type: 'paragraph', content: [{ type: 'text', text: '重点', marks }] },
      { type: 'blockquote', content: [paragraph('引文')] },
      { type: 'bulletList', content: [{ type: 'listItem', content: [paragraph('一')] }] },
      { type: 'orderedList', attrs: { start: 3 }, content: [{ type: 'listItem', content: [paragraph('三')] }] },
      { type: 'imageResize', attrs: { src: 'kestrane-att://a1', alt: '收据', width: 320 } },
      { type: 'imageResize', attrs: { src: 'kestrane-att://b2', alt: '' } },
      { type: 'paragraph' },
    ],
  })
  expect(markdownToNoteDoc('')).toStrictEqual({ type: 'doc', content: [{ type: 'paragraph' }] })
})

test('the plain text keeps paragraphs, items and descriptions apart', () => {
  const text = (text: string) => ({ type: 'text', text })
  const image = (alt: string) => ({ type: 'image', attrs: { alt } })
  const doc = {
    type: 'doc',
    content: [
      { type: 'paragraph', content: [text(' 甲'), text('乙'), { type: 'hardBreak' }, text('丙')] },
      image('收据'),
      image(''),
      { type: 'paragraph' },
      { type: 'bulletList', content: [{ type: 'listItem', content: [{ type: 'paragraph', content: [text('丁')] }] }] },
      { type: 'unknownBlock', content: [text('戊')] },
    ],
  }
  // The break becomes a blank within its line, while the image without a description and the empty
  // paragraph leave no line. 丁 appears once, although paragraph, item and list each end a line,
  // because an empty line is dropped.
  expect(noteDocToPlainText(doc)).toBe('甲乙 丙\n收据\n丁\n戊')
})

test('only a document without text and images is empty', () => {
  const blank = {
    type: 'doc',
    content: [{ type: 'paragraph' }, { type: 'paragraph', content: [{ type: 'text', text: ' ' }] }],
  }
  const photo = markdownToNoteDoc('![](kestrane-att://a1)')
  expect([null, blank, photo, markdownToNoteDoc('字')].map(isNoteDocEmpty)).toEqual([true, true, false, false])
  expect([hasImageNode(blank), hasImageNode(photo)]).toEqual([false, true])
})
