// The offer to let a model service recognise a scan with which this machine had trouble. It says each time that the images
// would leave the machine. Pages show it as it stands.

export const OCR_LOW_CONFIDENCE = 0.6

/** For a scan of which nothing could be read. */
export const UNREAD_SCAN_OFFER = '可以改用云端识别（会把图片发到你配置的模型服务）。'

/** What this machine recognised. A confidence below 0 is unknown. */
type Recognized = { text: string; confidence: number }

export function shouldSuggestCloud({ text, confidence }: Recognized): boolean {
  return confidence < OCR_LOW_CONFIDENCE || !text.trim()
}

export function cloudSuggestionText({ text, confidence }: Recognized): string {
  if (!text.trim()) {
    return '这一页没识别出文字，可能是空白页或图像太模糊，这一页不会有内容进来。可以试试云端识别（会把这张图片发到你配置的模型服务）。'
  }
  if (confidence < 0) {
    return '本机识别已完成。Windows 的识别引擎不提供准确度评分，建议对照原件核一遍关键数字；也可以试试云端识别再比对。'
  }
  const percent = Math.round(confidence * 100)
  return `本机识别的准确度偏低（${percent}%），文字里可能有成串错字，影响后续的要素抽取。可以试试云端识别（会把这张图片发到你配置的模型服务）。`
}
