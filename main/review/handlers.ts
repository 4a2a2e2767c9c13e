// The pages' requests about contracts and their review.

import { reviewOperations } from '../../shared/review/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { stopTask } from '../base/tasks'
import { exportChecklist, getReviewChecklist, importChecklist } from './checklistFiles'
import { createChecklistItem, deleteChecklistItem } from './checklistItems'
import { parseContractFile, parseSampleContract, pickContractFile } from './contractPreview'
import { exportReviewReport } from './exportReview'
import { saveReviewFinding } from './saveFinding'
import { startContractReview } from './startReview'

export const reviewHandlers = {
  pickContractFile: (task) => pickContractFile(task),
  parseContractPath: (task, filePath, engine) =>
    parseContractFile(task, String(filePath), engine === 'cloud' ? 'cloud' : 'local'),
  parseSampleContract,
  ...onDatabase({
    getReviewChecklist,
    addReviewChecklistItem: createChecklistItem,
    deleteReviewChecklistItem: deleteChecklistItem,
    saveReviewFinding,
  }),
  exportReviewChecklist: exportChecklist,
  importReviewChecklist: importChecklist,
  exportReviewReport,
  startContractReview,
  cancelContractReview: ({ windowId }) => stopTask(reviewOperations.startContractReview, String(windowId)),
} satisfies HandlersOf<typeof reviewOperations>
