// What a page asks about model services, and what it hears of a running answer or download.

import { change, pushed, request, sideBySide, task } from '../base/operations'
import type { ImageTextResult } from '../documents/documents'
import type { PrivacyStatus } from '../privacy/egress'
import type { ChatMessage } from './chat'
import type { AiStreamEvent } from './pageChats'
import type { AiProvider } from './providers'
import type { AiRecord, AiRecordKind } from './records'
import type {
  AiSettingsInput,
  AiSettingsView,
  AiUsage,
  ConnectionTestResult,
  KeyCheckResult,
  KeyInput,
  OllamaPullProgress,
  OllamaPullResult,
  OllamaStatus,
} from './settings'
import type { AiTier } from './tiers'

/** `isFresh`: the user has seen the answer to this very request, and wants another. */
type StartAiChat = (
  requestId: string,
  messages: ChatMessage[],
  feature: string,
  tier?: AiTier,
  isFresh?: boolean,
) => void

export const aiOperations = {
  getAiSettings: request<() => AiSettingsView>('ai:getSettings'),
  setAiSettings: change<(input: AiSettingsInput) => AiSettingsView>('ai:setSettings'),
  /** Null when the service's key was changed meanwhile. */
  checkAiKey: task<(input: KeyInput) => KeyCheckResult | null>('ai:checkKey', {
    taskKey: ({ provider }) => provider,
    announced: true,
    outlivesPage: true,
  }),
  /** Of the chosen service, unless another is named. */
  testAiConnection: task<(provider?: AiProvider) => ConnectionTestResult>('ai:testConnection', sideBySide),
  getAiUsage: request<() => AiUsage>('ai:usage'),
  resetAiUsage: request<() => AiUsage>('ai:resetUsage'),
  /** Answers when the chat has ended. What it says comes as events. */
  startAiChat: task<StartAiChat>('ai:chatStart', { taskKey: (requestId) => requestId }),
  cancelAiChat: request<(requestId: string) => void>('ai:chatCancel'),
  readImageText: task<(filePath: string) => ImageTextResult>('document:readImageText', sideBySide),
  listAiRecords: request<(kind: AiRecordKind, limit?: number) => AiRecord[]>('aiRecords:list'),
  /** Null once it is deleted. */
  getAiRecord: request<(recordId: string) => AiRecord | null>('aiRecords:get'),
  saveAiRecord:
    request<(kind: AiRecordKind, title: string, payload: unknown, id?: string) => AiRecord>('aiRecords:save'),
  /** As it was before it was deleted. */
  restoreAiRecord: request<(record: AiRecord) => AiRecord>('aiRecords:restore'),
  /** Answers whether there still is such a record. */
  updateAiRecord: request<(recordId: string, payload: unknown) => boolean>('aiRecords:update'),
  deleteAiRecord: request<(recordId: string) => void>('aiRecords:delete'),
  clearAiRecords: request<() => { recordCount: number; runCount: number }>('aiRecords:clear'),
  getOllamaStatus: request<() => OllamaStatus>('ai:ollamaStatus'),
  getPrivacyStatus: request<() => PrivacyStatus>('privacy:status'),
  pullOllamaModel: task<(model: string) => OllamaPullResult>('ollama:pull', { announced: true }),
}

export const aiEvents = {
  onAiStreamEvent: pushed<(event: AiStreamEvent) => void>('ai:stream'),
  /** A request that has no place of its own to say so waits for its service. */
  onServiceBusy: pushed<() => void>('ai:serviceBusy'),
  onOllamaPullProgress: pushed<(progress: OllamaPullProgress) => void>('ollama:pullProgress'),
}
