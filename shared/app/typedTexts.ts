/** Typed text that no record holds yet. */
export type TypedText = {
  /** Of this text, not of its place: two windows may each write one there. */
  id: string
  /** Where it belongs, such as the field and the record beside which it was typed. */
  place: string
  value: unknown
}
