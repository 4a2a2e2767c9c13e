/** Puts the text on the clipboard. Screens follow it with a toast, such as 已复制. */
export async function copyText(text: string): Promise<void> {
  try {
    kestrane.writeClipboardText(text)
  } catch {
    await copyInPage(text)
  }
}

async function copyInPage(text: string) {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    copyFromField(text)
  }
}

/** A page without the focus may not write the clipboard, but may run the copy command. */
function copyFromField(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position: fixed; opacity: 0'
  document.body.append(field)
  field.select()
  document.execCommand('copy')
  field.remove()
}
