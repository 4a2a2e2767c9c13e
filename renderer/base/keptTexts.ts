// This page's hand on the typed texts that the main process keeps. A text that the page holds is given to nobody else.

import type { TypedText } from '../../shared/app/typedTexts'

const heldIds = new Set<string>()

/** It survives a crash from now on. */
export function storeText(text: TypedText): Promise<void> {
  heldIds.add(text.id)
  return kestrane.keepTyped(text)
}

/** For a page that was loaded again and knows of the text. */
export function holdText(id: string): void {
  heldIds.add(id)
}

export function forgetText(id: string): Promise<void> {
  heldIds.delete(id)
  return kestrane.keepTyped({ id, place: '', value: null })
}

/** The newest of the place that no page holds. */
export async function takeText(place: string): Promise<TypedText | null> {
  return hold(await kestrane.takeTyped(place, [...heldIds]))
}

/** Those of all places that begin so, the newest last. */
export async function takeTexts(beginning: string): Promise<TypedText[]> {
  const texts = await kestrane.takeAllTyped(beginning, [...heldIds])
  return texts.filter(hold)
}

export function letGoText(id: string): void {
  heldIds.delete(id)
  void kestrane.letGoTyped(id)
}

/** Null when another question of this page was quicker. */
function hold(text: TypedText | null): TypedText | null {
  if (!text || heldIds.has(text.id)) return null
  heldIds.add(text.id)
  return text
}
