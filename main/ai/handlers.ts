// The pages' requests about model services.

import { aiOperations } from '../../shared/ai/operations'
import { type HandlersOf, onDatabase } from '../base/serve'
import { stopTask } from '../base/tasks'
import { getAiSettings, setAiSettings } from './aiSettings'
import { checkAiKey, testAiConnection } from './connectionTest'
import { readImageText } from './imageRecognition'
import { getOllamaStatus, pullOllamaModel } from './localModels'
import { startAiChat } from './pageChats'
import { getPrivacyStatus } from './privacyStatus'
import {
  clearAiRecords,
  deleteAiRecord,
  getAiRecord,
  listAiRecords,
  restoreAiRecord,
  saveAiRecord,
  updateAiRecord,
} from './records'
import { getAiUsage, resetAiUsage } from './usage'

export const aiHandlers = {
  getAiSettings,
  setAiSettings,
  testAiConnection: ({ signal }, provider) => testAiConnection(signal, { provider }),
  checkAiKey: ({ signal }, input) => checkAiKey(input, signal),
  getAiUsage,
  resetAiUsage,
  startAiChat,
  cancelAiChat: (requestId) => stopTask(aiOperations.startAiChat, requestId),
  readImageText: (task, filePath) => readImageText(String(filePath), task.signal),
  getOllamaStatus,
  getPrivacyStatus,
  ...onDatabase({
    listAiRecords,
    getAiRecord,
    saveAiRecord,
    restoreAiRecord,
    updateAiRecord,
    deleteAiRecord,
    clearAiRecords,
  }),
  pullOllamaModel: (task, model) => pullOllamaModel(task, String(model)),
} satisfies HandlersOf<typeof aiOperations>
