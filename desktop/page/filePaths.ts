// The paths of files that the user chose or dropped. The page asks for a path at once, but only the main process can find
// it out: so the page hears of the files a moment later, when their paths are here.

import { ask, offerFiles } from './mainProcess'

const paths = new WeakMap<File, string>()

export const webUtils = {
  /** Empty for a file that was made in memory. */
  getPathForFile: (file: File): string => paths.get(file) ?? '',
}

export function watchForFiles(): void {
  addEventListener(
    'change',
    (event) => {
      const input = event.target
      if (!(input instanceof HTMLInputElement) || !input.files) return
      holdBack(event, [...input.files], () => input.dispatchEvent(new Event('change', { bubbles: true })))
    },
    true,
  )
  addEventListener(
    'drop',
    (event) => {
      const { target, dataTransfer } = event
      const files = [...(dataTransfer?.files ?? [])]
      if (!target || !files.length) return
      holdBack(event, files, () => target.dispatchEvent(repeatDrop(event, files)))
    },
    true,
  )
  // A file that falls where the page takes none would open in the page's place.
  addEventListener('dragover', (event) => {
    if (!event.defaultPrevented && event.dataTransfer?.types.includes('Files')) {
      event.preventDefault()
      event.dataTransfer.dropEffect = 'none'
    }
  })
}

function holdBack(event: Event, files: File[], repeat: () => void): void {
  const unknown = files.filter((file) => !paths.has(file))
  if (!unknown.length) return
  event.stopImmediatePropagation()
  event.preventDefault()
  void findPaths(unknown).then(repeat)
}

async function findPaths(files: File[]): Promise<void> {
  offerFiles(files)
  const found = (await ask({ kind: 'filePaths' })) as string[]
  for (const [index, file] of files.entries()) paths.set(file, found[index] ?? '')
}

/** The files of the first event are gone when it has ended. */
function repeatDrop({ clientX, clientY, ctrlKey, shiftKey, altKey, metaKey }: DragEvent, files: File[]): DragEvent {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  for (const [index, file] of [...dataTransfer.files].entries()) paths.set(file, paths.get(files[index] as File) ?? '')
  const place = { clientX, clientY, ctrlKey, shiftKey, altKey, metaKey }
  return new DragEvent('drop', { bubbles: true, cancelable: true, composed: true, dataTransfer, ...place })
}
