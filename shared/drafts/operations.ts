// What a page asks for its drafts besides the archive of AI results.

import type { FileActionResult } from '../app/app'
import { request } from '../base/operations'

export const draftOperations = {
  exportDraftDocx: request<(title: string, markdown: string) => FileActionResult>('draft:exportDocx'),
}
