// What the answers have cost, as this machine has counted it.

import type { AiUsage } from '../../../../shared/ai/settings'
import { useAnswer } from '../../../base/useAnswer'
import { FactTable, Hint } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { formatLocalTime } from '../../../ui/localTime'
import { SettingLine } from '../../../ui/SettingLine'
import { SettingsPart } from '../SettingsCard'
import { readSetupTimes, SETUP_STEPS, type SetupStep } from './keySetup'

/** Nothing before the first answer. */
export function AiUsageStats() {
  const { value: usage, replace } = useAnswer('getAiUsage')
  if (!usage || usage.requests === 0) return null
  const reset = async () => replace(await kestrane.resetAiUsage())
  return (
    <SettingsPart>
      <SettingLine label={<h3>本机用量统计</h3>}>
        <Button variant="quiet" isSmall onClick={reset}>
          清零
        </Button>
      </SettingLine>
      <FactTable facts={listFacts(usage)} />
      <Hint>
        统计自 {formatUsageTime(usage.since)} 起，只保存在本机，不上传。缓存命中由厂商返回，未返回的厂商不显示该项；
        计费仍以厂商控制台为准。
      </Hint>
      <Hint>{describeSetup()}</Hint>
    </SettingsPart>
  )
}

function listFacts(usage: AiUsage) {
  const { lastModel, cacheHitTokens, lastAt, requests, uncountedRequests } = usage
  const cached = cacheHitTokens + usage.cacheMissTokens
  const facts = [
    { label: '实际型号', value: lastModel },
    { label: '请求', value: `${requests + uncountedRequests} 次` },
    { label: '没有返回用量', value: uncountedRequests > 0 && `${uncountedRequests} 次，不在 Token 数里` },
    { label: '输入', value: formatTokenCount(usage.promptTokens) },
    { label: '输出', value: formatTokenCount(usage.completionTokens) },
    { label: '合计', value: `${formatTokenCount(usage.totalTokens)} Token` },
    { label: '缓存命中', value: cached > 0 && describeHits(cacheHitTokens, cached) },
    {
      label: '最近一次',
      value: lastAt && `${formatTokenCount(usage.lastTotalTokens)} Token · ${formatUsageTime(lastAt)}`,
    },
  ]
  return facts.filter(({ value }) => value)
}

function describeHits(hits: number, all: number): string {
  return `${Math.round((hits / all) * 100)}%（${formatTokenCount(hits)}/${formatTokenCount(all)}）`
}

export function formatTokenCount(count: number): string {
  if (count >= 1_000_000) return `${(count / 1_000_000).toFixed(2)}M`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count)
}

/** Such as 12月23日 10:42; empty for a time that can't be read. */
function formatUsageTime(iso: string): string {
  const moment = new Date(iso)
  if (Number.isNaN(moment.getTime())) return ''
  const parts = { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
  return moment.toLocaleString('zh-CN', parts)
}

function describeSetup(): string {
  const times = readSetupTimes()
  const steps = Object.entries(SETUP_STEPS).map(([step, label]) => {
    return `${label} ${formatLocalTime(times[step as SetupStep] ?? '').slice(5) || '—'}`
  })
  return `本地诊断（不外传）：${steps.join(' · ')}`
}
