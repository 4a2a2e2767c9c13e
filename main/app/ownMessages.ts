// What the program itself writes to models, without anybody's material. A word of it that the user hides would be hidden here
// too, and program and model would no longer understand each other.

import { DRAFT_DOC_TYPES } from '../../shared/drafts/builtinTemplates'
import { buildSlotDraftMessagesFor } from '../../shared/drafts/draftPrompts'
import { buildShorthandMessages } from '../../shared/questions/shorthandPrompts'
import { buildTurnMessages } from '../agent/modelTurn'
import { buildTools } from '../agent/toolCatalogue'
import type { AgentToolDeps } from '../agent/toolDeps'
import { buildCaseSearchMessages } from '../questions/caseFacts'
import { buildCoverageMessages } from '../questions/qaPrompts'
import { buildUserPrompt } from '../review/reviewPrompt'

/** The members of what the assistant's tools answer. */
const TOOL_RESULT = ['tool', 'digest', 'items', 'total', 'more', 'recordType', 'field', 'value', 'source', 'method']

export function readOwnMessages(): string {
  // They are described, never run: no port of theirs is used.
  const tools = buildTools({} as AgentToolDeps)
  const blank = { folderName: '', articles: [], notes: [], cases: [], facts: '', demand: '' }
  const messages = [
    ...buildTurnMessages({ phase: 'plan', messages: [], tools, mustConclude: false }),
    ...buildTurnMessages({ phase: 'act', messages: [], tools, mustConclude: false }),
    ...buildCoverageMessages('', []),
    ...buildCaseSearchMessages(''),
    ...buildShorthandMessages('intake', ''),
    ...DRAFT_DOC_TYPES.flatMap(({ id }) => buildSlotDraftMessagesFor(id, blank)),
  ]
  const config = { contractType: '', stance: 'neutral', stanceParty: null } as const
  const review = buildUserPrompt({ config, checklist: [], batch: [], batchIndex: 0, batchCount: 1, rules: [] })
  return [...messages.map(({ content }) => content), review, ...TOOL_RESULT].join('\n')
}
