// The one road by which an image goes to a model. No text masking reaches into an image, so the user sees each one before
// it leaves and blacks out what must stay.

import fs from 'node:fs/promises'
import path from 'node:path'
import { estimateTokens } from '../../shared/ai/contextLimits'
import { countCharacters } from '../../shared/base/clipText'
import type { ImageTextResult } from '../../shared/documents/documents'
import { toUserMessage } from '../base/userMessages'
import { reviewImageBeforeSend } from '../privacy/imageReview'
import { describeChatError, describeKnownFault, NO_IMAGES } from './chatErrors'
import type { ChatEndpoint } from './chatRequest'
import { findEndpoint } from './consent'
import { isWholeAnswer } from './isWholeAnswer'
import { hostOf, isLoopbackUrl } from './loopback'
import { ChatHttpError, completeChat } from './transport'

const INSTRUCTION =
  '逐字识别图片中的中文文本并原样输出，保留分条与换行。只输出文本本身，不要描述图片，不要补充说明。' +
  '第一行固定写【图中文字】，从第二行起写识别出的文本。如果没有收到图片，或者看不了图片，只回答【没有图片】。'
const MARK = /^【?图中文字】?[：:]?\s*/
/** In tokens. Only few of the smallest pictures take less. */
const IMAGE_TOKENS = 60
const MAX_TOKENS = 4000
const HALF_READ = '模型没有把图里的文字写完就停了，这次没有采用半截文字。把图片分成几张再试，或换一个模型'
const UNSEEN = '模型没有看到图片：它不支持图片，或者图片在半路被丢掉了。请在设置中改用支持看图的模型'
const NO_TEXT = '未能从图片中识别出文字，请换一张更清晰的图片'

export type ImageRecognitionResult = { status: 'ok'; text: string } | { status: 'failed'; message: string }

/** `feature` names the task in previews and in the ledger. */
export async function recognizeImageWithModel(
  dataUrl: string,
  feature: string,
  signal?: AbortSignal,
): Promise<ImageRecognitionResult> {
  try {
    const text = await askModelForText(dataUrl, feature, signal)
    return text ? { status: 'ok', text } : { status: 'failed', message: NO_TEXT }
  } catch (error) {
    return { status: 'failed', message: toUserMessage(error, 'AI 尚未配置') }
  }
}

/** Empty for an image without text. Throws a sentence for the user. */
export async function askModelForText(dataUrl: string, feature: string, signal?: AbortSignal): Promise<string> {
  const { endpoint, refusal } = await findEndpoint()
  if (!endpoint) throw new Error(refusal)
  const { baseUrl, apiKey, model } = endpoint
  const url = isLoopbackUrl(baseUrl) ? dataUrl : await reviewImageBeforeSend(dataUrl, hostOf(baseUrl), signal)
  if (url === null) throw new Error('已取消：图片未发送。图片无法在本机脱敏，可先遮盖敏感区域再发')
  let isWhole = true
  let promptTokens = 0
  let reply = ''
  try {
    reply = await completeChat({
      baseUrl,
      apiKey,
      model,
      feature,
      signal,
      temperature: 0,
      maxTokens: MAX_TOKENS,
      messages: [
        {
          role: 'user',
          content: [
            { type: 'text', text: INSTRUCTION },
            { type: 'image_url', image_url: { url } },
          ],
        },
      ],
      onCompletion: (completion) => {
        isWhole = isWholeAnswer(completion)
        promptTokens = completion.promptTokens ?? 0
      },
    })
  } catch (error) {
    throw new Error(describeImageError(error, endpoint), { cause: error })
  }
  // Nobody would see that half a page of a contract is missing.
  if (!isWhole) throw new Error(HALF_READ)
  // Some gateways drop images: the model's excuse would pass for the text. Models made for scans alone follow no instruction,
  // but their services tell how much they have read.
  const text = reply.replaceAll(/^```\w*$/gm, '').trim()
  if (!text) return ''
  const hasRead = MARK.test(text) || promptTokens > estimateTokens(INSTRUCTION) + IMAGE_TOKENS
  if (!hasRead || /^【?没有图片】?$/.test(text)) throw new Error(UNSEEN)
  return text.replace(MARK, '')
}

/** Most services refuse an image that their model can't read as a bad request, some without saying why. */
function describeImageError(error: unknown, { provider }: ChatEndpoint): string {
  const isUnexplained = error instanceof ChatHttpError && error.status === 400 && !describeKnownFault(error.detail)
  return isUnexplained ? NO_IMAGES : describeChatError(error, provider)
}

/** The kinds of images that models read, with the type that each is sent as. */
const IMAGE_TYPES = new Map([
  ['.png', 'png'],
  ['.jpg', 'jpeg'],
  ['.jpeg', 'jpeg'],
  ['.webp', 'webp'],
  ['.gif', 'gif'],
  ['.bmp', 'bmp'],
])
const MAX_IMAGE_BYTES = 20 * 1024 * 1024

export async function readImageText(filePath: string, signal?: AbortSignal): Promise<ImageTextResult> {
  const type = IMAGE_TYPES.get(path.extname(filePath).toLowerCase())
  if (!type) return { status: 'failed', message: '仅支持 png、jpg、webp、gif、bmp 图片' }
  const size = await fs.stat(filePath).then(
    (facts) => facts.size,
    () => null,
  )
  if (size !== null && size > MAX_IMAGE_BYTES) return { status: 'failed', message: '图片超过 20MB，请压缩后再试' }
  const base64 = await fs.readFile(filePath, 'base64').catch(() => null)
  if (base64 === null) {
    return {
      status: 'failed',
      message: '文件不存在或无法读取，尚未打开任何文件。请确认文件仍在原位置且有读取权限后重试。',
    }
  }
  const result = await recognizeImageWithModel(`data:image/${type};base64,${base64}`, '截图识字', signal)
  if (result.status === 'failed') return result
  return { ...result, fileName: path.basename(filePath), charCount: countCharacters(result.text) }
}
