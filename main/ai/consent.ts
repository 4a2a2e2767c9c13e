// Before the first text goes to a model service in the cloud, the user is asked; once for each service.

import { AI_PROVIDERS, type AiProvider } from '../../shared/ai/providers'
import { isUnencrypted } from '../../shared/ai/serviceAddress'
import { placeOfService } from '../../shared/ai/settings'
import { showMessageBox } from '../base/dialogs'
import { grantAiCloudConsent, hasAiCloudConsent } from '../base/preferences'
import { toUserMessage } from '../base/userMessages'
import type { ChatEndpoint } from './chatRequest'
import { requireEndpoint } from './endpoint'
import { hostOf, isLoopbackUrl } from './loopback'

export type ReadyEndpoint = { endpoint: ChatEndpoint; refusal?: undefined } | { endpoint?: undefined; refusal: string }

/** The service that the settings name, if the user lets texts go there, or the sentence that says why not. Test your signal
 *  again afterwards: the question may have stood for minutes. */
export async function findEndpoint(): Promise<ReadyEndpoint> {
  try {
    const endpoint = requireEndpoint()
    const refusal = await ensureCloudSendConsent(endpoint.provider, endpoint.baseUrl)
    return refusal === null ? { endpoint } : { refusal }
  } catch (error) {
    return { refusal: toUserMessage(error, 'AI 尚未配置') }
  }
}

const SEND = 0
const CANCEL = 1

/** Null to go on, else the sentence that tells the user why nothing was sent. */
export async function ensureCloudSendConsent(provider: AiProvider, baseUrl: string): Promise<string | null> {
  if (isLoopbackUrl(baseUrl) || hasAiCloudConsent(provider)) return null
  const { label } = AI_PROVIDERS[provider]
  // Behind the user's own address may stand anybody.
  const name = provider === 'custom' ? `${label} ${hostOf(baseUrl)}` : label
  const { response } = await showMessageBox({
    type: 'warning',
    title: '发送到云端模型',
    message: `首次使用云端 AI（${name}）`,
    detail: describeRoad(provider, baseUrl, name),
    buttons: ['确认发送', '取消'],
    defaultId: SEND,
    cancelId: CANCEL,
  })
  if (response !== SEND) return '已取消：材料未发送。可在设置的「AI 助手」中调整模型服务'
  grantAiCloudConsent(provider)
  return null
}

const ABROAD = {
  home: '',
  abroad: '该服务位于境外，材料将跨境传输。',
  unknown: '这个地址在不在境内，Kestrane无从知道；若在境外，材料将跨境传输。',
}
const UNENCRYPTED = '地址以 http:// 开头，材料在路上不加密，途经的网络都能看到。'

function describeRoad(provider: AiProvider, baseUrl: string, name: string): string {
  const road =
    provider === 'kestrane'
      ? '合同原文、提问内容、截图等材料将经Kestrane的网关转发给模型厂商，网关不保存内容。'
      : `合同原文、提问内容、截图等材料将由本机直连 ${name} 服务器处理，不经过Kestrane的服务器。`
  const abroad = ABROAD[placeOfService(provider, baseUrl)]
  return `${road}${abroad}${isUnencrypted(baseUrl) ? UNENCRYPTED : ''}确认后该服务商不再提示；完全不想让材料离开电脑，可改连本机模型并开启「仅本地模型」。`
}
