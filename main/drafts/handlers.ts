// The pages' requests about drafts.

import type { draftOperations } from '../../shared/drafts/operations'
import type { HandlersOf } from '../base/serve'
import { exportDraftDocx } from './exportDraft'

export const draftHandlers = {
  exportDraftDocx: (title, markdown) => exportDraftDocx(String(title ?? ''), String(markdown ?? '')),
} satisfies HandlersOf<typeof draftOperations>
