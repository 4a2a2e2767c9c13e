// Changes the user's lists of words to mask. A settings page and a dialog may both be open: each change begins with what
// the file holds at that moment.

import type { Preferences } from '../../shared/app/app'
import {
  MAX_TERMS,
  type MaskTermList,
  readMaskTerms,
  refuseMaskTerm,
  soundMaskTerms,
} from '../../shared/privacy/maskTermLists'
import { getPreferences, setPreferences } from '../base/preferences'

/** Also several at once. Throws a sentence for the user when one would not take part: then none is added. */
export function addMaskTerm(list: MaskTermList, typed: string): Preferences {
  const words = readMaskTerms(typed)
  const refusal = words.map((word) => refuseMaskTerm(word) ?? refuseOwnWord(word)).find((reason) => reason !== null)
  if (refusal) throw new Error(refusal)
  return changeTerms(list, (terms) => {
    const added = [...new Set(words)].filter((word) => !terms.includes(word))
    if (added.length === 0) return terms
    if (terms.length + added.length > MAX_TERMS) {
      throw new Error(
        `这张表最多 ${MAX_TERMS} 条，已有 ${terms.length} 条，「${added.join('、')}」没有加入。请先删掉用不到的词条`,
      )
    }
    return [...terms, ...added]
  })
}

let readOwnMessages = () => ''

/** Start-up hands in what the program itself writes to models. */
export function setOwnMessages(read: () => string): void {
  readOwnMessages = read
}

/** Names of tools and of JSON members: without them a model's answers can't be read. */
function refuseOwnWord(word: string): string | null {
  const isOwn = /^[\w-]+$/.test(word) && readOwnMessages().includes(word)
  return isOwn ? `「${word}」是程序与模型之间的约定用语，换掉它助手就办不成事，所以没有加入` : null
}

export function removeMaskTerm(list: MaskTermList, term: string): Preferences {
  return changeTerms(list, (terms) => terms.filter((other) => other !== term))
}

function changeTerms(list: MaskTermList, edit: (terms: string[]) => string[]): Preferences {
  const terms = soundMaskTerms(getPreferences()[list])
  const changed = edit(terms)
  if (changed === terms) return getPreferences()
  const stored = setPreferences({ [list]: changed })
  if (stored[list].join('\n') !== changed.join('\n')) {
    throw new Error('没有保存成功，名单还是原来的内容。检查磁盘空间后再试一次。')
  }
  return stored
}
