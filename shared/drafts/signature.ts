// Whoever the head of a draft names signs it, until the lawyer writes something else there.

import { applyBlankEdit, type DraftEdits } from './draftSlots'
import { type DraftTemplate, isBlank } from './draftTemplate'

export const SIGNER = 'signer'

/** Takes the signature along where the head was corrected. `before` is the draft with the earlier head. */
export function followHead(template: DraftTemplate, before: DraftEdits, edits: DraftEdits): DraftEdits {
  const head = template.slots.find(({ kind }) => kind === 'blank')
  if (head?.kind !== 'blank' || !isBlank(template, SIGNER)) return edits
  const earlier = readNames(before.blanks?.[head.id])
  const names = readNames(edits.blanks?.[head.id]).slice(0, Math.max(earlier.length, 1))
  const isOwn = (edits.blanks?.[SIGNER] ?? '') !== earlier.join('、')
  return isOwn || names.join() === earlier.join() ? edits : applyBlankEdit(edits, SIGNER, names.join('、'))
}

/** 张三，男，住…；李四，… */
function readNames(head = ''): string[] {
  return head.split('；').flatMap((party) => /^\s*([^，,。：:【\n]+)(?=[，,。【\n]|$)/.exec(party)?.[1]?.trim() || [])
}
