// What a lawyer typed must stand in exports and previews as it was typed.

import { expect, test } from 'vitest'
import { parseMarkdown, stripMarkdown } from '../base/markdown'
import { markdownToNoteDoc, type NoteNode } from './noteDocument'
import { noteDocToMarkdown, withoutParagraphMarks } from './noteMarkdown'

const br = { type: 'hardBreak' }
/**
 * The width lies within what noteImageWidth accepts, so it is written out as =480x.
 */
const image = { type: 'imageResize', attrs: { src: 'kestrane-att://a1', alt: '收据', width: 480 } }

/**
 * Every mark gets the colour, but only noteColor is asked for it; on bold or underline it has no
 * effect.
 */
function text(value: string, ...marks: string[]): NoteNode {
  return { type: 'text', text: value, marks: marks.map((type) => ({ type, attrs: { color: 'red' } })) }
}

function block(type: string, ...content: NoteNode[]): NoteNode {
  return { type, content }
}

/**
 * A bare string stands for a text without marks.
 */
function paragraph(...content: (NoteNode | string)[]): NoteNode {
  return block('paragraph', ...content.map((node) => (typeof node === 'string' ? text(node) : node)))
}

/**
 * Each entry of lines is one line of Markdown. A break splits a paragraph in two, but within an
 * item 争议 and 解决 are joined by a blank, since an item has a single line. The list that starts at
 * 12 goes on with 13 for its second item, whatever points stand between them, and each level below
 * is indented by two more blanks.
 */
const cases = [
  { why: 'an empty line', nodes: [paragraph('甲'), { type: 'paragraph' }, paragraph('乙')], lines: ['甲', '', '乙'] },
  {
    why: 'blanks stay outside bold text, and underlined ones stay underlined',
    nodes: [paragraph(text(' 重点 ', 'bold'), '甲方：', text('    ', 'underline'))],
    lines: [' **重点** 甲方：<u>    </u>'],
  },
  {
    why: 'marks end with their line',
    nodes: [paragraph(text('甲', 'bold'), br, text('乙', 'bold', 'noteColor'))],
    lines: ['**甲**', '<c red>**乙**</c>'],
  },
  {
    why: 'bold text whose end is also italic',
    nodes: [paragraph(text('甲', 'bold'), text('乙', 'bold', 'italic'))],
    lines: ['**甲*****乙***'],
  },
  {
    why: 'a numbered list keeps its first number, and the points within an item count for themselves',
    nodes: [
      {
        type: 'orderedList',
        attrs: { start: 12 },
        content: [
          block(
            'listItem',
            paragraph('违约责任'),
            block(
              'bulletList',
              block('listItem', paragraph('逾期'), block('bulletList', block('listItem', paragraph('三日')))),
            ),
          ),
          block('listItem', paragraph('争议', br, '解决')),
        ],
      },
    ],
    lines: ['12. 违约责任', '  - 逾期', '    - 三日', '13. 争议 解决'],
  },
  {
    why: 'images leave lists and quotes, and foreign ones are left out',
    nodes: [
      block('bulletList', block('listItem', paragraph('付款'), image)),
      block('blockquote', paragraph('原文'), image),
      { type: 'image', attrs: { src: 'https://example.com/a.png', alt: '' } },
    ],
    lines: ['- 付款', '![收据](kestrane-att://a1 =480x)', '> 原文', '![收据](kestrane-att://a1 =480x)'],
  },
  {
    why: 'a list in a quote and a table keep items, rows and cells apart',
    nodes: [
      block(
        'blockquote',
        block('bulletList', block('listItem', paragraph('100')), block('listItem', paragraph('200'))),
      ),
      block('table', block('tableRow', block('tableCell', paragraph('100')), block('tableCell', paragraph('200')))),
    ],
    lines: ['> - 100', '> - 200', '100 200'],
  },
  {
    why: 'a heading is bold, and text within unknown nodes stays',
    nodes: [block('heading', text('结论')), paragraph('见', block('mention', text('张三')))],
    lines: ['**结论**', '见张三'],
  },
]
/** As court notices mask names and addresses. Only signs around a whole phrase are meant as marks. */
const MASKED = [
  [paragraph('原告张**与被告李**买卖合同纠纷，王*、赵*、钱*到庭')],
  [paragraph('周~~吴~~郑，住朝阳区**路**号，电话138****1234')],
  [paragraph('张**与', text('李**', 'bold'), '的*号借条')],
  [paragraph('存于C:\\*.doc')],
]

test.each(MASKED)('masked names keep their asterisks', (node) => {
  // The marks are ignored here: of the bold 李** only its own two asterisks count as typed, and
  // those that make it bold must be gone after stripMarkdown.
  const typed = (node.content ?? []).map((part) => part.text).join('')
  expect(stripMarkdown(noteDocToMarkdown({ type: 'doc', content: [node] }))).toBe(typed)
})

/** Typed as paragraphs, whatever they look like. */
const PARAGRAPHS = [
  '>500万元的由中院管辖',
  '- 5万元（冲减）',
  '3、 违约金',
  '5. 利息',
  '-5万元',
  ' 甲 > 乙',
  '　　综上，',
  '>',
]

test('a paragraph that looks like a quote or an item is read as it was typed, also behind a list', () => {
  const list = block('bulletList', block('listItem', paragraph('违约金')))
  // A list goes before each paragraph because the writer judges a line together with the one above
  // it. Where the two would not be read as ending in a paragraph, it puts an empty tag in front.
  const markdown = noteDocToMarkdown({ type: 'doc', content: PARAGRAPHS.flatMap((line) => [list, paragraph(line)]) })
  // A paragraph is shown by its text and any other block by its kind, so a line taken for a quote
  // or an item stands out in the comparison.
  const read = parseMarkdown(markdown).map((part) => (part.kind === 'paragraph' ? part.spans[0]?.text : part.kind))
  expect(read).toEqual(PARAGRAPHS.flatMap((line) => ['bullet', line]))
  // Without the tags the lines must be back as typed, and the item before each one unchanged.
  expect(withoutParagraphMarks(markdown).split('\n')).toEqual(PARAGRAPHS.flatMap((line) => ['- 违约金', line]))
})

for (const { why, nodes, lines } of cases) {
  test(`a note as Markdown: ${why}`, () => {
    // Split into lines, so that a missing or additional empty line fails as well.
    expect(noteDocToMarkdown({ type: 'doc', content: nodes }).split('\n')).toEqual(lines)
  })
}

// In the first text 2 follows the list that starts at 1 and has one item, so 依据 joins it and is
// numbered 2 again. In the last one 4 would be next after 3: the 7 opens a list of its own and
// keeps its number.
test.each(['1. 请求\n  1. 医疗费\n  2. 误工费\n2. 依据', '- 甲\n  - 子\n    - 孙\n- 乙', '3. 甲\n  - 子\n7. 丙'])(
  'points below points stay there when a note of a model or a file is opened and stored: %j',
  (markdown) => {
    // Both directions are tested at once: a point that addBlockNode puts at the wrong level would
    // come back with another indentation.
    expect(noteDocToMarkdown(markdownToNoteDoc(markdown))).toBe(markdown)
  },
)
