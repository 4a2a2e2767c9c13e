// Recognition by the model service that the user has configured. It is never taken unasked: the images leave the machine.

import fs from 'node:fs/promises'
import type { OcrResult } from './localRecognition'

/** Answers the image's text, empty for a blank page. Consent, the review of each image and the sending are its own affair;
 *  it fails with a sentence for the user. */
export type CloudOcrCaller = (base64: string, mimeType: string, signal?: AbortSignal) => Promise<string>

let callCloud: CloudOcrCaller | undefined

/** Start-up sets it, whether or not a model service is configured: who takes the offer is then told what is missing. */
export function setCloudOcrCaller(caller: CloudOcrCaller): void {
  callCloud = caller
}

export function isCloudOcrAvailable(): boolean {
  return callCloud !== undefined
}

export async function recognizeInCloud(imagePath: string, signal?: AbortSignal): Promise<OcrResult> {
  if (!callCloud) throw new Error('云端识别还没有配置可用的模型服务。请到设置的「AI 助手」里连接一个，再试一次。')
  const mimeType = /\.jpe?g$/i.test(imagePath) ? 'image/jpeg' : 'image/png'
  const text = (await callCloud(await fs.readFile(imagePath, 'base64'), mimeType, signal)).trim()
  const lines = text.split('\n').filter((line) => line.trim()).length
  return { text, confidence: -1, engine: 'cloud-vlm', lines }
}
