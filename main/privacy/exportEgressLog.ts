// Saves the ledger as a CSV file where the user wants it.

import type { FileActionResult } from '../../shared/app/app'
import { saveFileForUser } from '../base/saveFile'
import { buildEgressCsv } from './egressCsv'
import { readEgressEntries } from './egressLedger'

/**
 * Rejects when the ledger can't be read, since readEgressEntries throws then; an empty ledger is
 * answered with a failed result before anything is saved.
 */
export async function exportEgressLog(): Promise<FileActionResult> {
  const entries = readEgressEntries()
  if (entries.length === 0) return { status: 'failed', message: '台账里还没有记录' }
  const request = {
    title: '导出出网台账',
    fileName: `kestrane-egress-${new Date().toISOString().slice(0, 10)}.csv`,
    filter: { name: 'CSV', extensions: ['csv'] },
    failure: '文件没有保存成功，请换个保存位置或检查磁盘空间后再试',
  }
  // The entries were read above, so a request recorded while the user is choosing a place is not
  // in the file.
  return saveFileForUser(request, () => buildEgressCsv(entries))
}
