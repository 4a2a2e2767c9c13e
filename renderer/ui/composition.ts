// While an input method composes a word, half-typed letters stand in its place. They are no text yet: nobody stores them,
// shows them in another window, or changes what stands around them.

let field: EventTarget | null = null

export function isComposing(): boolean {
  // A field that is gone tells of no end.
  return field !== null && field === document.activeElement
}

/** The last moment at which the texts hold whole words alone. */
export function onComposing(run: () => void): void {
  window.addEventListener('compositionstart', run, true)
}

onComposing(() => {
  field = document.activeElement
})
window.addEventListener(
  'compositionend',
  () => {
    field = null
  },
  true,
)
