// What a user reads when a model call fails.

import type { AiProvider } from '../../shared/ai/providers'
import { ChatHttpError, ChatInputTooLargeError, EgressCanceledError } from './transportErrors'

const MAX_SHOWN_DETAIL = 120

export function describeChatError(error: unknown, provider: AiProvider): string {
  if (error instanceof EgressCanceledError || error instanceof ChatInputTooLargeError) return error.message
  if (error instanceof ChatHttpError) return friendlyHttpError(error.status, error.detail, provider)
  return friendlyNetworkError(error, provider)
}

export function friendlyHttpError(status: number, detail: string, provider: AiProvider): string {
  const said = detail.slice(0, MAX_SHOWN_DETAIL)
  switch (status) {
    case 401:
      return '服务商拒绝了这把密钥：请检查密钥是否复制完整、是否过期，以及是否选对了服务商'
    case 403:
      return `服务商没有接受这次请求（403）：${said || '请到它的控制台查看密钥的权限和额度'}`
    case 404:
      return provider === 'ollama'
        ? '本地未安装所选模型，请先在离线模式中下载'
        : '找不到这个模型：请核对模型名称与服务地址是否匹配'
    case 429:
      return '请求被限流或账户余额不足，请到模型服务商控制台查看'
    default:
      return `服务返回错误（${status}）：${said}`
  }
}

export function friendlyNetworkError(error: unknown, provider: AiProvider): string {
  if (provider === 'ollama') return '未检测到本地模型服务，请先在离线模式中完成安装并启动'
  if (error instanceof Error && /^(Abort|Timeout)Error$/.test(error.name)) return '连接超时，请检查网络后重试'
  return '连不上模型服务商：请检查网络；开着代理或 VPN 的话，试试换条线路'
}
