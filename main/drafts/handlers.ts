// The pages' requests about drafts.

import type { draftOperations } from '../../shared/drafts/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { exportDraftDocx } from './exportDraft'
import { fillDraftBlanks } from './knownBlanks'
import { saveDraft } from './saveDraft'
import { deleteDraftTemplate, listDraftTemplates, saveDraftTemplate } from './templates'

export const draftHandlers = {
  exportDraftDocx: (title, markdown) => exportDraftDocx(String(title ?? ''), String(markdown ?? '')),
  ...onDatabase({ fillDraftBlanks, saveDraft, listDraftTemplates, saveDraftTemplate, deleteDraftTemplate }),
} satisfies HandlersOf<typeof draftOperations>
