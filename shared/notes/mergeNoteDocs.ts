// Two windows, or two computers, may have written on the same note.

import { mergeTexts, splitAtFigures } from '../base/mergeTexts'
import { INLINE_NODE_TYPES, type NoteDoc, type NoteNode } from './noteDocument'

/** `base` is what both began from. Null where both have rewritten the same words. */
export function mergeNoteDocs(base: NoteDoc, one: NoteDoc, other: NoteDoc): NoteDoc | null {
  const signs = new SignTable()
  const merged = mergeTexts(signs.write(base), signs.write(one), signs.write(other))
  const doc = merged === null ? null : signs.read(merged)
  return doc && signs.write(doc) === merged ? doc : null
}

/** A document as a text: each letter that has no format is itself, and all else one sign of private use. */
type Token = { open: Omit<NoteNode, 'content' | 'text'> } | { close: true } | { word: Omit<NoteNode, 'content'> }

const FIRST_SIGN = 0xf0000
const LAST_SIGN = 0xfffff

class SignTable {
  readonly #tokens: Token[] = []
  readonly #signs = new Map<string, string>()

  write({ content = [], text, ...node }: NoteNode): string {
    if (text !== undefined)
      return splitAtFigures(text)
        .map((word) => this.#writeWord(word, node))
        .join('')
    return this.#sign({ open: node }) + content.map((child) => this.write(child)).join('') + this.#sign({ close: true })
  }

  #writeWord(word: string, node: NoteNode): string {
    const isPlain = !node.marks?.length && [...word].length === 1 && (word.codePointAt(0) ?? 0) < FIRST_SIGN
    return isPlain ? word : this.#sign({ word: { ...node, text: word } })
  }

  #sign(token: Token): string {
    const key = JSON.stringify(token)
    const known = this.#signs.get(key)
    if (known) return known
    const sign = String.fromCodePoint(Math.min(FIRST_SIGN + this.#tokens.length, LAST_SIGN))
    this.#tokens.push(token)
    this.#signs.set(key, sign)
    return sign
  }

  /** Null when the changes don't fit into one another: a paragraph that one has split and the other has deleted. */
  read(written: string): NoteDoc | null {
    const root: NoteNode = { type: '', content: [] }
    const path = [root]
    for (const sign of written) {
      const code = sign.codePointAt(0) ?? 0
      const token = code < FIRST_SIGN ? { word: { type: 'text', text: sign } } : this.#tokens[code - FIRST_SIGN]
      const parent = path.at(-1)
      if (!token || !parent) return null
      if ('close' in token) {
        path.pop()
      } else if ('open' in token) {
        const node = { ...token.open }
        appendNode(parent, node)
        path.push(node)
      } else {
        addWord(parent, token.word)
      }
    }
    const [doc, ...others] = root.content ?? []
    return path.length === 1 && doc && others.length === 0 && isSound(doc) ? doc : null
  }
}

function addWord(parent: NoteNode, word: NoteNode): void {
  const last = parent.content?.at(-1)
  const isSameRun = last?.text !== undefined && JSON.stringify(last.marks) === JSON.stringify(word.marks)
  if (isSameRun) last.text = `${last.text}${word.text}`
  else appendNode(parent, { ...word })
}

function appendNode(parent: NoteNode, node: NoteNode): void {
  parent.content ??= []
  parent.content.push(node)
}

/** Text stands in paragraphs, and no paragraph in another. */
function isSound({ type, content = [] }: NoteNode): boolean {
  const inlineCount = content.filter((child) => INLINE_NODE_TYPES.has(child.type)).length
  const isMixed = inlineCount > 0 && (inlineCount < content.length || type === 'doc')
  return !isMixed && content.every(isSound)
}
