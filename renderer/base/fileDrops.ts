// Files dropped onto a screen: which of them count, and where they lie on the disk.

import { type DragEvent, useState } from 'react'
import { toast } from '../ui/toast'

export const DOCUMENT_EXTENSIONS = ['.docx', '.doc', '.pdf', '.pages', '.md', '.markdown', '.txt']

export const DROP_DOCUMENT_HINT = '请拖入 docx、doc、pdf、pages、md 或 txt 文件'
export const DROP_LAW_IMPORT_HINT = `${DROP_DOCUMENT_HINT}，或Kestrane导出的法规 JSON`

export function isDocumentPath(path: string): boolean {
  return DOCUMENT_EXTENSIONS.some((extension) => path.toLowerCase().endsWith(extension))
}

/** A document, or a law exported by the program. */
export function isImportablePath(path: string): boolean {
  return isDocumentPath(path) || path.toLowerCase().endsWith('.json')
}

/** In the order of the drop, without what is no file on the disk, such as a text dragged from another program. */
export function droppedPaths(event: Pick<DragEvent, 'dataTransfer'>): string[] {
  return Array.from(event.dataTransfer.files, pathOf).filter(Boolean)
}

/** Empty for what is no file on the disk. */
export function pathOf(file: File): string {
  try {
    return kestrane.getPathForFile(file)
  } catch {
    return ''
  }
}

const MAX_NAMES = 5

/** For a message: a whole folder may have been dropped. */
export function listFileNames(paths: string[]): string {
  const names = paths.slice(0, MAX_NAMES).map((path) => path.split(/[\\/]/).at(-1))
  return names.join('、') + (paths.length > MAX_NAMES ? ' 等' : '')
}

export type FileDropOptions = {
  accepts: (path: string) => boolean
  /** Which files fit. Shown when one doesn't. */
  hint: string
  onDrop: (paths: string[]) => void
}

/** `dropTarget` goes to the element that takes the files; while some hang over it, `isDragOver` holds. */
export function useFileDrop({ accepts, hint, onDrop }: FileDropOptions) {
  const [isDragOver, setDragOver] = useState(false)
  const dropTarget = {
    onDragOver(event: DragEvent) {
      // Text that is dragged within the page isn't for it.
      if (!event.dataTransfer.types.includes('Files')) return
      event.preventDefault()
      setDragOver(true)
    },
    onDragLeave(event: DragEvent) {
      const isStillInside = event.relatedTarget instanceof Node && event.currentTarget.contains(event.relatedTarget)
      if (!isStillInside) setDragOver(false)
    },
    onDrop(event: DragEvent) {
      setDragOver(false)
      // An editor on the page may have taken it.
      if (event.defaultPrevented || !event.dataTransfer.types.includes('Files')) return
      // Else the window would open the file.
      event.preventDefault()
      const paths = droppedPaths(event)
      const fitting = paths.filter(accepts)
      const others = paths.filter((path) => !accepts(path))
      if (fitting.length > 0) onDrop(fitting)
      // Who drops all papers of a case would take the table among them for read.
      const unread = `这 ${others.length} 个文件没有读入：${listFileNames(others)}。`
      if (fitting.length === 0) toast(hint, { tone: 'danger' })
      else if (others.length > 0) toast(unread + hint, { tone: 'danger' })
    },
  }
  return { isDragOver, dropTarget }
}
