// One image as text: on this machine, or by the model service when the user has asked for that. Neither road ever falls
// back to the other.

import { recognizeInCloud } from './cloudRecognition'
import { type OcrEngine, type OcrResult, recognizeLocally } from './localRecognition'

/** One task, however many pages it has. */
export type OcrRunRecord = { engine: OcrEngine; pages: number }

let recordRun: ((record: OcrRunRecord) => void) | undefined

/** For usage statistics; without a recorder there are none. */
export function setOcrRunRecorder(recorder: (record: OcrRunRecord) => void): void {
  recordRun = recorder
}

export function recordOcrRun(engine: OcrEngine, pages: number): void {
  recordRun?.({ engine, pages })
}

/** An image as a task of its own. Throws a sentence for the user. */
export async function ocrImage(
  imagePath: string,
  engine: OcrEngine = 'local',
  signal?: AbortSignal,
): Promise<OcrResult> {
  const result = await runOcrImage(imagePath, engine, signal)
  if (engine === 'cloud' && !result.text) {
    throw new Error('云端识别没有返回文字。换一张更清晰的图片，或重试一次。')
  }
  recordOcrRun(engine, 1)
  return result
}

/** The same for an image that is part of a task. It may be blank. */
export function runOcrImage(imagePath: string, engine: OcrEngine, signal?: AbortSignal): Promise<OcrResult> {
  return engine === 'cloud' ? recognizeInCloud(imagePath, signal) : recognizeLocally(imagePath, signal)
}
