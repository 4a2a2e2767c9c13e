import { toast } from './toast'

/** Puts the text on the clipboard, or fails. `notice` then tells the user, such as 已复制. */
export async function copyText(text: string, notice?: string): Promise<void> {
  try {
    kestrane.writeClipboardText(text)
  } catch {
    await copyInPage(text)
  }
  if (notice) toast(notice)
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
  const isCopied = document.execCommand('copy')
  field.remove()
  if (!isCopied) throw new Error('没有复制成功，请再试一次')
}
