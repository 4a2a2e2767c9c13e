// Files on their way into the library, one preview at a time.

import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { LawImportPreview } from '../../../shared/corpus/lawImport'
import { errorMessage } from '../../ui/errorMessage'
import { toast } from '../../ui/toast'

export type LawImport = ReturnType<typeof useLawImport>

export function useLawImport() {
  const queue = useRef<string[]>([])
  /** While a file is read, and while its preview is open. */
  const isBusy = useRef(false)
  const [pendingCount, setPendingCount] = useState(0)
  const [isReading, setReading] = useState(false)
  const [preview, setPreview] = useState<LawImportPreview | null>(null)

  function add(paths: string[]) {
    queue.current.push(...paths)
    setPendingCount(queue.current.length)
    if (!isBusy.current) void readNext()
  }
  /** A file that can't be read is told of and passed over. A locked program reads none: the others wait. */
  async function readNext() {
    isBusy.current = true
    setReading(true)
    let found: LawImportPreview | null = null
    while (!found && queue.current.length > 0 && !(await kestrane.getAppLockStatus()).locked) {
      found = await readPreview(queue.current.shift() ?? '')
    }
    isBusy.current = found !== null
    setReading(false)
    setPendingCount(queue.current.length)
    setPreview(found)
  }
  const goOn = useEffectEvent(() => {
    if (!isBusy.current && queue.current.length > 0) void readNext()
  })
  // Runs again after each unlock.
  useEffect(() => goOn(), [])
  /** The file is done with; answers how many others the user didn't want. */
  function close({ keepsQueue }: { keepsQueue: boolean }): number {
    const droppedCount = keepsQueue ? 0 : queue.current.length
    if (!keepsQueue) queue.current = []
    setPreview(null)
    void readNext()
    return droppedCount
  }
  return { add, close, isReading, pendingCount, preview }
}

async function readPreview(path: string): Promise<LawImportPreview | null> {
  const fileName = path.split(/[\\/]/).at(-1)
  try {
    const result = await kestrane.previewLawImport(path)
    if (result.status === 'ok') return result.preview
    if (result.status === 'failed') toast(`${fileName}：${result.message}`, { tone: 'danger' })
  } catch (error) {
    toast(`${fileName}：${errorMessage(error, '没能读出这份文件的内容')}`, { tone: 'danger' })
  }
  return null
}
