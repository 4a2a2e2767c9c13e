// What the fields of the chosen model service do. Each change is stored at once and holds from the next request on. It names
// the service that is shown: another window may just have chosen another.

import { useState } from 'react'
import { describeBadAddress, isOtherService, serviceHostOf } from '../../../../shared/ai/serviceAddress'
import { type AiSettingsInput, type AiSettingsView, isModelConnected } from '../../../../shared/ai/settings'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { toast } from '../../../ui/toast'
import { useAction } from '../../../ui/useAction'
import { useConnectionTest } from './useConnectionTest'
import { useKeyCheck } from './useKeyCheck'

export type ModelSettings = ReturnType<typeof useModelSettings>

export function useModelSettings(settings: AiSettingsView, onSaved: (settings: AiSettingsView) => void) {
  const { provider, customBaseUrl, hasApiKey } = settings
  const { test, showTest, runTest, forgetTest } = useConnectionTest(provider)
  const keyCheck = useKeyCheck({ settings, showTest, save })
  /** What stands in a field and isn't stored yet. */
  const [typedModel, setTypedModel] = useState<string | null>(null)
  const [typedBaseUrl, setTypedBaseUrl] = useState<string | null>(null)

  async function save(input: AiSettingsInput): Promise<AiSettingsView> {
    forgetTest()
    const saved = await kestrane.setAiSettings(input)
    onSaved(saved)
    return saved
  }

  async function saveAndTest(input: AiSettingsInput): Promise<void> {
    const saved = await save(input)
    if (saved.provider === provider && isModelConnected(saved)) await runTest()
  }

  async function chooseModel(name: string) {
    const model = name.trim()
    if (!model) return
    if (model !== settings.model) await saveAndTest({ provider, model })
    setTypedModel(null)
  }

  const [saveBaseUrl] = useAction(async () => {
    const address = typedBaseUrl?.trim() ?? customBaseUrl
    if (address === customBaseUrl) return
    if (address && serviceHostOf(address) === null) throw new Error(describeBadAddress(address))
    const losesKey = hasApiKey && isOtherService(customBaseUrl, address)
    if (!losesKey || (await confirmDialog(OTHER_HOST))) await saveAndTest({ customBaseUrl: address })
    setTypedBaseUrl(null)
  }, '服务地址没有保存，请再试一次')

  async function clearKey() {
    await save({ provider, model: settings.model, apiKey: '' })
    toast('密钥已清除')
  }

  return {
    settings,
    test,
    runTest,
    ...keyCheck,
    clearKey,
    model: typedModel ?? settings.model,
    typeModel: setTypedModel,
    chooseModel,
    baseUrl: typedBaseUrl ?? customBaseUrl,
    typeBaseUrl: setTypedBaseUrl,
    saveBaseUrl,
  }
}

const OTHER_HOST =
  '这是另一家服务的地址。存着的密钥属于原来的服务，不会发给新地址，更换后会从本机删除，请再粘贴新服务的密钥。确定更换吗？'
