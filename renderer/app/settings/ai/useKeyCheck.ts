// A pasted key is tried at once. It takes the place of the stored one when the service has taken it.

import { useEffect, useRef, useState } from 'react'
import type { AiSettingsInput, AiSettingsView, KeyCheckResult, KeyStorage } from '../../../../shared/ai/settings'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { errorMessage } from '../../../ui/errorMessage'
import { toast } from '../../../ui/toast'
import { recordSetupStep } from './keySetup'

const KEY_VERIFY_DELAY_MS = 900
/** A shorter text is no whole key yet. */
const MIN_KEY_LENGTH = 16

type KeyCheckOptions = {
  settings: AiSettingsView
  showTest: (asked: Promise<KeyCheckResult | null>) => Promise<KeyCheckResult | null>
  save: (input: AiSettingsInput) => Promise<unknown>
}

export function useKeyCheck({ settings: { provider, model }, showTest, save }: KeyCheckOptions) {
  const [typedKey, setTypedKey] = useState('')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isShown = useRef(true)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
      clearTimeout(timer.current)
    }
  }, [])

  function typeKey(text: string) {
    setTypedKey(text)
    clearTimeout(timer.current)
    if (text.trim().length >= MIN_KEY_LENGTH)
      timer.current = setTimeout(() => verifyPastedKey(text), KEY_VERIFY_DELAY_MS)
  }

  async function verifyPastedKey(text: string): Promise<void> {
    clearTimeout(timer.current)
    const apiKey = text.trim()
    if (!apiKey) return
    setTypedKey('')
    recordSetupStep('paste')
    try {
      const result = await showTest(kestrane.checkAiKey({ provider, model, apiKey }))
      if (!result) return
      const isWanted = await tellResult(result)
      const { provider: inUse } = await kestrane.getAiSettings()
      // A service that is chosen anew begins with its first model; one in use may have got another meanwhile.
      const service = inUse === provider ? { provider } : { provider, model }
      if (isWanted) await save({ ...service, apiKey })
      // Whoever connects a service wants it to answer, unless he has gone on to another in this window.
      else if (result.isStored && inUse !== provider && isShown.current) await save(service)
    } catch (error) {
      // Some services show a key only once.
      setTypedKey(apiKey)
      toast(errorMessage(error, '密钥没有保存，请再试一次'), { tone: 'danger' })
    }
  }
  return { typedKey, typeKey, verifyPastedKey }
}

/** True when the user wants the new key although nobody could judge it. */
async function tellResult({ ok, message, isKeyUnjudged, isStored, keyStorage }: KeyCheckResult): Promise<boolean> {
  if (ok) praiseKey(keyStorage)
  else if (isStored) toast(message, { tone: 'danger' })
  else if (isKeyUnjudged) return confirmDialog(`仍用新密钥换掉原来的吗？它没有验证成功：${message}`)
  else {
    const outcome = keyStorage === 'none' ? '密钥不可用，已清空' : '新密钥不可用，原来的密钥还在用'
    toast(`${outcome}：${message}`, { tone: 'danger' })
  }
  return false
}

function praiseKey(keyStorage: KeyStorage): void {
  recordSetupStep('verified')
  const place = keyStorage === 'encrypted' ? '已加密保存在本机' : '但这台电脑没有可用的加密存储，关闭程序后要重新粘贴'
  toast(`密钥可用，${place}`, { tone: 'success' })
}
