// A pasted key is stored and tried at once. One that the service refuses is taken away again.

import { useEffect, useRef, useState } from 'react'
import type { AiSettingsView, ConnectionTestResult } from '../../../../shared/ai/settings'
import { errorMessage } from '../../../ui/errorMessage'
import { toast } from '../../../ui/toast'
import { recordSetupStep } from './keySetup'

const KEY_VERIFY_DELAY_MS = 900
/** A shorter text is no whole key yet. */
const MIN_KEY_LENGTH = 16

type KeyCheckOptions = { onSaved: (settings: AiSettingsView) => void; runTest: () => Promise<ConnectionTestResult> }

export function useKeyCheck({ onSaved, runTest }: KeyCheckOptions) {
  const [typedKey, setTypedKey] = useState('')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** Grows with each key and each other service: an older check has nothing more to say. */
  const lastCheck = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])

  function typeKey(text: string) {
    setTypedKey(text)
    clearTimeout(timer.current)
    if (text.trim().length >= MIN_KEY_LENGTH)
      timer.current = setTimeout(() => verifyPastedKey(text), KEY_VERIFY_DELAY_MS)
  }

  function forgetKey() {
    lastCheck.current++
    clearTimeout(timer.current)
    setTypedKey('')
  }

  async function verifyPastedKey(text: string): Promise<void> {
    clearTimeout(timer.current)
    const apiKey = text.trim()
    if (!apiKey) return
    forgetKey()
    const own = lastCheck.current
    recordSetupStep('paste')
    const saved = await storeKey(apiKey)
    if (!saved || own !== lastCheck.current) return
    const result = await runTest()
    // The key of another service must not go for this one's failure, nor a newer key for an older one's.
    const isCurrent = async () => (await kestrane.getAiSettings()).provider === saved.provider
    if (own !== lastCheck.current || !(await isCurrent())) return
    if (result.ok) praiseKey(saved)
    else if (result.isKeyUnjudged) toast(result.message, { tone: 'danger' })
    else {
      onSaved(await kestrane.setAiSettings({ apiKey: '' }))
      toast(`密钥不可用，已清空：${result.message}`, { tone: 'danger' })
    }
  }

  /** A key that couldn't be stored stays in its field: some services show it only once. */
  async function storeKey(apiKey: string): Promise<AiSettingsView | null> {
    try {
      const saved = await kestrane.setAiSettings({ apiKey })
      onSaved(saved)
      return saved
    } catch (error) {
      setTypedKey(apiKey)
      toast(errorMessage(error, '密钥没有保存，请再试一次'), { tone: 'danger' })
      return null
    }
  }
  return { typedKey, typeKey, verifyPastedKey, forgetKey }
}

function praiseKey({ keyStorage }: AiSettingsView): void {
  recordSetupStep('verified')
  const place = keyStorage === 'encrypted' ? '已加密保存在本机' : '但这台电脑没有可用的加密存储，关闭程序后要重新粘贴'
  toast(`密钥可用，${place}`, { tone: 'success' })
}
