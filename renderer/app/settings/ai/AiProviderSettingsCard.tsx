// Which model service answers: the user's own key at a vendor, a service of the user's own, or the maker's gateway.

import { Check, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { AI_PROVIDERS, type AiProvider } from '../../../../shared/ai/providers'
import { type AiSettingsView, needsKey } from '../../../../shared/ai/settings'
import { Actions, toneClass } from '../../../ui/arrangement'
import { Badge } from '../../../ui/Badge'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { Disclosure } from '../../../ui/Disclosure'
import { Spinner } from '../../../ui/LoadingScreen'
import { Options } from '../../../ui/Options'
import { SettingLine } from '../../../ui/SettingLine'
import { toast } from '../../../ui/toast'
import { useAction } from '../../../ui/useAction'
import { SettingsCard } from '../SettingsCard'
import { AiUsageStats } from './AiUsageStats'
import { recordSetupStep } from './keySetup'
import { LocalModelFields } from './LocalModelFields'
import { ModelFields } from './ModelFields'
import { ProviderGuide } from './ProviderGuide'
import type { ConnectionTest } from './useConnectionTest'
import { useModelSettings } from './useModelSettings'

const OWN_KEY_PROVIDERS: { value: AiProvider; label: string; note?: React.ReactNode; hint: string }[] = [
  {
    value: 'qwen',
    label: '通义千问',
    note: <Badge tone="success">免费额度</Badge>,
    hint: '新用户有免费额度，不用先充钱；也扛超长文本',
  },
  { value: 'deepseek', label: 'DeepSeek', hint: '审查推理强，但要先充值（约几毛钱一份合同）' },
  { value: 'openrouter', label: 'OpenRouter', hint: '一把密钥调多家模型，需境外网络' },
  { value: 'custom', label: '自定义服务', hint: '任何 OpenAI 兼容接口' },
]

const GATEWAY_CARD = {
  value: 'kestrane' as AiProvider,
  label: 'Kestrane AI',
  note: <Badge tone="accent">开箱即用</Badge>,
  hint: '一个访问令牌用全部 AI 功能，按任务自动选模型',
}

type CardProps = { settings: AiSettingsView; onSaved: (settings: AiSettingsView) => void }

/** `inUse` is the service that answers: another window may have chosen another than the one that is shown. */
export function AiProviderSettingsCard({ settings, inUse, onSaved }: CardProps & { inUse?: AiProvider }) {
  const { provider, gatewayAvailable } = settings
  // Follows the link alone once the card stands.
  const [isOwnKeyOpenAtFirst] = useState(provider !== 'kestrane' && settings.hasApiKey)
  useEffect(() => recordSetupStep('panel'), [])
  async function chooseProvider(chosen: AiProvider) {
    onSaved(await kestrane.setAiSettings({ provider: chosen, model: AI_PROVIDERS[chosen].models[0] }))
  }
  const ownKeyCards = (
    <Options label="模型服务" options={OWN_KEY_PROVIDERS} value={provider} onSelect={chooseProvider} />
  )
  return (
    <SettingsCard title="AI 助手">
      <RoadNote settings={settings} />
      <AiHistoryLine />
      {gatewayAvailable ? (
        <>
          <Options label="模型服务" options={[GATEWAY_CARD]} value={provider} onSelect={chooseProvider} />
          <Disclosure
            label="高级 · 用自己的模型密钥"
            openLabel="收起自带密钥的接入方式"
            isOpenAtFirst={isOwnKeyOpenAtFirst}
          >
            {ownKeyCards}
          </Disclosure>
        </>
      ) : (
        ownKeyCards
      )}
      {inUse && inUse !== provider && (
        <p role="status">
          <span className={toneClass('warning')}>
            另一个窗口改用了「{AI_PROVIDERS[inUse].label}」，现在的请求发往它。要换回「{AI_PROVIDERS[provider].label}
            」，再点一次上面的卡片。
          </span>
        </p>
      )}
      {provider === 'openrouter' && (
        <p>
          <span className={toneClass('warning')}>
            OpenRouter 服务器在境外：发往它的合同与提问会跨境传输。涉及个人信息或高保密材料时，
            请先自行评估保密义务与《个人信息保护法》对向境外提供信息的要求。
          </span>
        </p>
      )}
      {/* What is typed for one service must never reach another. */}
      <ServiceFields key={provider} settings={settings} onSaved={onSaved} />
      <AiUsageStats />
    </SettingsCard>
  )
}

function ServiceFields({ settings, onSaved }: CardProps) {
  const model = useModelSettings(settings, onSaved)
  const testRow = <TestRow test={model.test} onTest={model.runTest} />
  if (settings.provider === 'ollama') return <LocalModelFields model={model}>{testRow}</LocalModelFields>
  return (
    <>
      <ModelFields model={model} />
      <ProviderGuide provider={settings.provider} />
      {testRow}
    </>
  )
}

/** Who gets to see the material, and who is paid. */
function RoadNote({ settings }: Pick<CardProps, 'settings'>) {
  if (settings.provider === 'kestrane') {
    return (
      <p>
        材料按隐私设置处理后，经Kestrane的网关转给模型厂商，网关不保存内容。 不想经过它，就选下面自带密钥的接入方式。
      </p>
    )
  }
  const isPaid = needsKey(settings.provider, settings.customBaseUrl)
  return (
    <p>
      {isPaid && !['session', 'plain'].includes(settings.keyStorage) && '密钥加密存储在本机；'}
      所有请求由你的电脑直连所选服务，不经过Kestrane的服务器。选定的模型供全部 AI 功能使用
      {isPaid &&
        '，费用由你的密钥直接付给厂商，约 0.2 到 0.5 元一份合同。拿不准就选通义千问：新用户有免费额度，不用先付钱'}
      。
    </p>
  )
}

function AiHistoryLine() {
  const [clearHistory] = useAction(async () => {
    const isConfirmed = await confirmDialog(
      '将删除全部 AI 生成记录（合同审查报告、问答、文书解读存档，以及起草的文书和你在其中填写、修改的内容）和助手的执行记录，笔记与法库不受影响。此操作不可撤销；此前做的备份里还留着这些记录。确定清除？',
    )
    if (!isConfirmed) return
    const { recordCount, runCount } = await kestrane.clearAiRecords()
    const cleared = [recordCount > 0 && `${recordCount} 条 AI 记录`, runCount > 0 && `${runCount} 次执行记录`]
    toast(recordCount + runCount > 0 ? `已清除 ${cleared.filter(Boolean).join('、')}` : '没有需要清除的 AI 记录')
  }, 'AI 记录没有清除，请再试一次')
  return (
    <SettingLine
      label={
        <p>
          材料出不出网、出网前脱不脱敏，在「隐私与安全」里设置，那里还能看到出网台账。AI
          生成的报告与问答存档只存本机，不再需要时可一键清除；笔记与法库不受影响。
        </p>
      }
    >
      <Button onClick={() => clearHistory()}>清除 AI 历史</Button>
    </SettingLine>
  )
}

function TestRow({ test, onTest }: { test: ConnectionTest; onTest: () => void }) {
  const isRunning = test.status === 'running'
  return (
    <Actions>
      <Button disabled={isRunning} onClick={onTest}>
        {isRunning ? '检测中…' : '重新检测'}
      </Button>
      {isRunning && (
        <>
          <Spinner />
          <span role="status">正在试跑一次请求</span>
        </>
      )}
      {test.status === 'done' && <TestResult {...test.result} />}
    </Actions>
  )
}

function TestResult({ ok, message, model, latencyMs }: Extract<ConnectionTest, { status: 'done' }>['result']) {
  return (
    <>
      {ok ? (
        <Check aria-hidden="true" className={toneClass('success')} />
      ) : (
        <X aria-hidden="true" className={toneClass('danger')} />
      )}
      <span role="status">
        {message}
        {ok && model && ` · ${model}`}
        {latencyMs ? `（${latencyMs}ms）` : ''}
      </span>
    </>
  )
}
