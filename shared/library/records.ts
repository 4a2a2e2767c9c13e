// The small stores of AI results: archived records, cached answers, draft templates and checklist items.

export type AiRecordKind = 'qa' | 'digest' | 'draft' | 'review'

/** The payload's shape belongs to the feature that saved it. */
export type AiRecord = { id: string; kind: AiRecordKind; title: string; payload: unknown; createdAt: string }

export type AiCacheEntry = { fingerprint: string; model: string; feature: string; response: string; createdAt: string }

export type SavedDraftTemplate = { id: string; name: string; baseType: string; template: unknown; createdAt: string }
export type DraftTemplateInput = { name: string; baseType: string; template: unknown }

export type ChecklistItem = { id: string; title: string; description: string; isCustom?: boolean }
