/** What a page hears of a chat that it has started. After "done" and "error" nothing follows. */
export type AiStreamEvent = { requestId: string } & AiStreamNews
export type AiStreamNews =
  | { kind: 'chunk'; delta: string }
  /** The answer was stored before; its whole text follows as one piece. */
  | { kind: 'cached'; at: string }
  /** `doubts` are the words of the answer that nothing bears out. */
  | { kind: 'done'; isCutOff: boolean; doubts: string[] }
  /** The message is for the user. */
  | { kind: 'error'; message: string }

/** For the page to add below an answer that was cut off. */
export const CUT_OFF_NOTICE = '回答没有写完就停了：到了长度上限，或被模型服务中断。'

export const BUSY_NOTICE = '模型服务正忙，正在排队，轮到后自动继续…'
