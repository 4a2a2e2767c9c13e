// How to get a key at each vendor.

import type { AiProvider } from '../../../../shared/ai/providers'
import { Hint } from '../../../ui/arrangement'
import { Disclosure } from '../../../ui/Disclosure'
import { recordSetupStep } from './keySetup'
import styles from './aiSettings.module.css'

type Guide = { url: string; link: string; steps: string[]; note?: string }

const PROVIDER_GUIDES: Partial<Record<AiProvider, Guide>> = {
  deepseek: {
    url: 'https://platform.deepseek.com/',
    link: '打开 DeepSeek 开放平台',
    steps: [
      '注册并登录（手机号即可）',
      '点左侧「API Keys」，新建一把密钥并复制（以 sk- 开头）',
      '在「充值」页充入 10 元（足够审查数十份合同）',
      '回到这里粘贴密钥，Kestrane会自动验一次',
    ],
    note: 'DeepSeek 没有新用户赠金，这条路必须先充值。不想先掏钱就换「通义千问」：新用户开通即有免费额度，不充值也不实名。',
  },
  qwen: {
    url: 'https://bailian.console.aliyun.com/',
    link: '打开阿里云百炼控制台',
    steps: [
      '用支付宝/淘宝账号登录阿里云百炼，开通服务（无需实名、无需充值）',
      '开通时自动发放新人免费额度：官方说明为每个模型通常 100 万额度（Token）、90 天内有效',
      '在费用页打开「免费额度用完即停」，免得额度耗尽后被自动扣费',
      '点右上角「API-KEY」，新建一把密钥并复制（以 sk- 开头）',
      '回到这里粘贴密钥，Kestrane会自动验一次',
    ],
    note: '三件事得先知道：免费额度只在华北 2（北京）地域有效（Kestrane默认用的就是它）；额度 90 天后过期作废，不补发也不延期；同一实名主体重开账号不会再发。',
  },
  openrouter: {
    url: 'https://openrouter.ai/keys',
    link: '打开 OpenRouter 密钥页',
    steps: [
      '注册并登录 OpenRouter（需要境外网络）',
      '在 Credits 页用境外卡或加密货币充值',
      '在 Keys 页新建一把密钥并复制（以 sk-or- 开头）',
      '回到这里粘贴，Kestrane会自动验一次',
    ],
  },
}

export function ProviderGuide({ provider }: { provider: AiProvider }) {
  const guide = PROVIDER_GUIDES[provider]
  if (!guide) return null
  return (
    <Disclosure
      label="还没有密钥？查看 5 分钟开通向导"
      openLabel="收起开通向导"
      onToggle={() => recordSetupStep('guide')}
    >
      <div className={styles.guide}>
        <a href={guide.url} target="_blank" rel="noreferrer">
          {guide.link}
        </a>
        <ol className={styles.steps}>
          {guide.steps.map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
        {guide.note && <Hint>{guide.note}</Hint>}
      </div>
    </Disclosure>
  )
}
