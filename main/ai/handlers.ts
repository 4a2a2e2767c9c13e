// The pages' requests about model services.

import { aiOperations } from '../../shared/ai/operations'
import type { HandlersOf } from '../base/serve'
import { stopTask } from '../base/tasks'
import { getAiSettings, setAiSettings } from './aiSettings'
import { testAiConnection } from './connectionTest'
import { getOllamaStatus, pullOllamaModel } from './localModels'
import { startAiChat } from './pageChats'
import { getAiUsage, resetAiUsage } from './usage'

export const aiHandlers = {
  getAiSettings,
  setAiSettings,
  testAiConnection: () => testAiConnection(),
  getAiUsage,
  resetAiUsage,
  startAiChat,
  cancelAiChat: (requestId) => stopTask(aiOperations.startAiChat, requestId),
  getOllamaStatus,
  pullOllamaModel: (task, model) => pullOllamaModel(task, String(model)),
} satisfies HandlersOf<typeof aiOperations>
