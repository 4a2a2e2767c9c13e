// What the card of the model service does. Each change is stored at once and holds from the next request on.

import { useState } from 'react'
import { AI_PROVIDERS, type AiProvider } from '../../../../shared/ai/providers'
import type { AiSettingsInput, AiSettingsView } from '../../../../shared/ai/settings'
import { useAnswer } from '../../../base/useAnswer'
import { toast } from '../../../ui/toast'
import { useConnectionTest } from './useConnectionTest'
import { useKeyCheck } from './useKeyCheck'

export type ModelSettings = ReturnType<typeof useModelSettings>

export function useModelSettings(settings: AiSettingsView, onSaved: (settings: AiSettingsView) => void) {
  const usage = useAnswer('getAiUsage')
  const { test, runTest, forgetTest } = useConnectionTest(usage.reload)
  const keyCheck = useKeyCheck({ onSaved, runTest })
  /** What stands in a field and isn't stored yet. */
  const [typedModel, setTypedModel] = useState<string | null>(null)
  const [typedBaseUrl, setTypedBaseUrl] = useState<string | null>(null)

  async function save(input: AiSettingsInput): Promise<AiSettingsView> {
    const saved = await kestrane.setAiSettings(input)
    onSaved(saved)
    forgetTest()
    return saved
  }

  async function chooseProvider(provider: AiProvider) {
    // First of all: a check that still runs must not touch the next service's key.
    keyCheck.forgetKey()
    setTypedModel(null)
    await save({ provider, model: AI_PROVIDERS[provider].models[0] })
  }

  async function chooseModel(name: string) {
    const model = name.trim()
    if (!model) return
    const saved = await save({ model })
    setTypedModel(null)
    if (saved.hasApiKey || !AI_PROVIDERS[saved.provider].needsKey) await runTest()
  }

  async function saveBaseUrl() {
    const saved = await save({ customBaseUrl: typedBaseUrl ?? settings.customBaseUrl })
    setTypedBaseUrl(null)
    if (saved.customBaseUrl && saved.hasApiKey) await runTest()
  }

  async function clearKey() {
    keyCheck.forgetKey()
    await save({ apiKey: '' })
    toast('密钥已清除')
  }

  return {
    settings,
    test,
    runTest,
    ...keyCheck,
    clearKey,
    chooseProvider,
    model: typedModel ?? settings.model,
    typeModel: setTypedModel,
    chooseModel,
    baseUrl: typedBaseUrl ?? settings.customBaseUrl,
    typeBaseUrl: setTypedBaseUrl,
    saveBaseUrl,
    usage: usage.value,
    resetUsage: async () => usage.replace(await kestrane.resetAiUsage()),
  }
}
