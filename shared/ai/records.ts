// The archived results of the AI features.

export type AiRecordKind = 'qa' | 'digest' | 'draft' | 'review'

/** The payload's shape belongs to the feature that saved it. */
export type AiRecord = { id: string; kind: AiRecordKind; title: string; payload: unknown; createdAt: string }
