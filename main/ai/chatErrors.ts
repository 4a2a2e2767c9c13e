// What a user reads when a model call fails.

import type { AiProvider } from '../../shared/ai/providers'
import { asRecord } from '../../shared/base/asRecord'
import { putRefusalIntoWords } from '../base/storageTrouble'
import { toUserMessage } from '../base/userMessages'
import { jsonText } from './jsonMember'
import { isLoopbackUrl } from './loopback'
import { ChatHttpError, ChatInputTooLargeError, EgressCanceledError } from './transportErrors'

const MAX_SHOWN_DETAIL = 120

export function describeChatError(error: unknown, provider: AiProvider): string {
  if (error instanceof EgressCanceledError || error instanceof ChatInputTooLargeError) return error.message
  if (error instanceof ChatHttpError) return friendlyHttpError(error.status, error.detail, provider)
  // The work around a call can fail too, on a damaged library for example.
  return toUserMessage(putRefusalIntoWords(error), friendlyNetworkError(error, provider))
}

export const NO_IMAGES = '当前模型不支持图片，请在设置中改用支持看图的模型'

const NO_MONEY = '模型服务的账户余额不足或已欠费：请到服务商的控制台充值后再试'

/** What services say, mostly in English, and what the user can do about it. */
const KNOWN_FAULTS: readonly [RegExp, string][] = [
  [
    /\bbalance\b|arrear|good standing|billing|insufficient_quota|current quota|欠费|余额|额度.{0,3}(?:用[尽完]|不足)/i,
    NO_MONEY,
  ],
  [
    /inappropriate|data_?inspection|content.(?:filter|policy|management)|(?<!case.?)sensitive|敏感|违规/i,
    '服务商的内容审查没有放行这份材料，刑事案件的材料常遇到。可以换一家服务，或改用本机模型',
  ],
  [/\b(?:image|vision)|multi-?modal|图片/i, NO_IMAGES],
  [
    /context.(?:length|size|window)|input.length|prompt.{0,20}too long|输入.{0,9}(?:过|太|超)长/i,
    '材料太长，这个模型读不下：请减少材料，或换用长上下文模型',
  ],
  [/data policy/i, '服务商按你账户里的隐私设置拦下了这个模型：请到它的控制台调整，或换一个模型'],
  [
    /model.{0,80}not.(?:exist|found)|(?:no such|unknown|invalid|not a valid) model|supported.{0,9}model names|模型.{0,9}不存在|无可用渠道/i,
    '找不到这个模型：请核对模型名称与服务地址是否匹配',
  ],
]

/** Services speak of quota and billing also to whom they only ask to wait. */
const TOO_FAST = /rate.?limit|token-limit|per.min|\b[RT]PM\b|(?:try|retry) (?:again )?(?:in|after)\b/i

/** Undefined for what services say of anything else. */
export function describeKnownFault(detail: string): string | undefined {
  return TOO_FAST.test(detail) ? undefined : KNOWN_FAULTS.find(([words]) => words.test(detail))?.[1]
}

export function friendlyHttpError(status: number, detail: string, provider: AiProvider): string {
  const known = describeKnownFault(detail)
  // Some services refuse a key whose quota is used up like a wrong one.
  if (known && (status !== 401 || known === NO_MONEY) && !(status === 404 && provider === 'ollama')) return known
  // Of whatever stands before the service: a gateway, a firewall.
  const isPage = /^\s*</.test(detail)
  if (isPage && status >= 500) return `模型服务暂时用不了（${status}），请过几分钟再试`
  if (isPage && ![401, 403, 413, 429].includes(status)) {
    return '这个地址上没有模型接口：请核对服务地址，它多半以 /v1 结尾'
  }
  const said = isPage ? '' : detail.slice(0, MAX_SHOWN_DETAIL)
  switch (status) {
    case 401:
      return '服务商拒绝了这把密钥：请检查密钥是否复制完整、是否过期，以及是否选对了服务商'
    case 403:
      if (isPage) return '服务没有接受这次请求（403）：请核对服务地址；地址没错的话，多半是地区或网络线路受限'
      return `服务商没有接受这次请求（403）：${said || '请到它的控制台查看密钥的权限和额度'}`
    case 404:
      return provider === 'ollama'
        ? '本地未安装所选模型，请先在离线模式中下载'
        : `找不到这个模型：请核对模型名称与服务地址是否匹配${said && `（服务商说：${said}）`}`
    case 413:
      return '材料太大，模型服务没有收下（413）：请减少材料或图片再试'
    case 429:
      return '请求被限流或账户余额不足，请到模型服务商控制台查看'
    default: {
      const isOurRequest = status >= 400 && status < 500
      return `服务返回错误（${status}）：${said}${isOurRequest ? '' : '。请过几分钟再试，连续如此请换一个模型'}`
    }
  }
}

export function friendlyNetworkError(error: unknown, provider: AiProvider): string {
  const { cause } = asRecord(error)
  if (isOnThisMachine(jsonText(cause, 'socket', 'remoteAddress'))) {
    return '本机的模型服务中途断开了，多半是内存不够：请重新启动它再试，或换一个小一些的模型'
  }
  if (provider === 'ollama') return '未检测到本地模型服务，请先在离线模式中完成安装并启动'
  if (error instanceof Error && /^(Abort|Timeout)Error$/.test(error.name)) return '连接超时，请检查网络后重试'
  // For "localhost" two addresses have been tried.
  const address = jsonText(cause, 'address') || jsonText(cause, 'errors', 0, 'address')
  if (isOnThisMachine(address)) {
    return '本机的模型服务没有应答：请确认它已启动，服务地址里的端口也没有写错'
  }
  const code = jsonText(cause, 'code')
  if (/CERT|LEAF_SIGNATURE/.test(code)) {
    return '服务的安全证书没有通过核对，没有连接：请核对服务地址和这台电脑的日期。单位的网络或自建的服务用自己的证书时也会这样，请找管理员'
  }
  if (/WRONG_VERSION/.test(code)) return '这个服务没有按 https 应答：请核对服务地址，自建的服务多半以 http:// 开头'
  if (/redirect/i.test(String(cause))) return '这个地址会转到别处，没有得到回答：请核对服务地址，它多半以 https:// 开头'
  return '连不上模型服务商：请检查网络；开着代理或 VPN 的话，试试换条线路'
}

function isOnThisMachine(address: string): boolean {
  return address === '::1' || isLoopbackUrl(`http://${address}`)
}
