// The quick notes that were pasted into each case, with what was made of them and what the lawyer has left out. They stay
// until they are stored: neither a click beside the dialog nor the end of the program takes them away.

import { create } from 'zustand'
import type { ShorthandDraft } from '../../shared/questions/shorthandPipeline'
import type { ShorthandTemplateKey } from '../../shared/questions/shorthandPrompts'
import { editText, useTyped } from '../base/typedTexts'

export type ReadShorthand = {
  /** From which the draft was made. Another one may stand in the field by now. */
  text: string
  draft: ShorthandDraft
  /** Of the draft's items, counted through all groups. */
  unticked: readonly number[]
}

export type ShorthandWork = { template: ShorthandTemplateKey; text: string; read: ReadShorthand | null }

const EMPTY: ShorthandWork = { template: 'intake', text: '', read: null }
const placeOf = (folderId: string) => `shorthand ${folderId}`

/** The cases whose notes are being read. */
const useReadings = create<Record<string, true | undefined>>(() => ({}))

export function useShorthandWork(folderId: string) {
  const { value: work, type } = useTyped(placeOf(folderId), EMPTY)
  const isReading = useReadings((readings) => readings[folderId]) ?? false
  return {
    ...work,
    isReading,
    change: (news: Partial<ShorthandWork>) => type((old) => ({ ...old, ...news })),
  }
}

/** Goes on when the dialog is closed. What is pasted meanwhile waits behind what is being read, and so does what was too long. */
export async function readShorthand(folderId: string, { template, text }: ShorthandWork): Promise<void> {
  useReadings.setState({ [folderId]: true })
  try {
    const draft = await kestrane.extractShorthand(folderId, template, text)
    const { unread = '' } = draft
    await editText<ShorthandWork>(placeOf(folderId), (work = EMPTY) => {
      const read = { text: text.slice(0, text.length - unread.length), draft, unticked: [] }
      return { ...work, text: work.text.replace(text, () => unread).trim(), read }
    })
  } finally {
    useReadings.setState({ [folderId]: undefined })
  }
}
