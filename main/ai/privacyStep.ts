// What a request passes before it may leave for another machine.

import type { MaskCounters } from '../../shared/privacy/egress'
import type { ChatRequest } from './chatRequest'
import { isLoopbackUrl } from './loopback'
import { EgressCanceledError } from './transportErrors'

/** A request as it goes out, and how its answer gets its names back. */
export type OutgoingChat = {
  request: ChatRequest
  counters: MaskCounters
  restore: (text: string) => string
  createRestorer: (emit: (text: string) => void) => Restorer
}
type Restorer = { push: (text: string) => void; flush: () => void }

/** Until names can be replaced, only a model on this machine is asked. */
export async function passPrivacyStep(request: ChatRequest): Promise<OutgoingChat> {
  if (!isLoopbackUrl(request.baseUrl)) throw new EgressCanceledError('脱敏还没有就绪，本次材料未发送')
  return {
    request,
    counters: {},
    restore: (text) => text,
    createRestorer: (emit) => ({ push: emit, flush: () => {} }),
  }
}
