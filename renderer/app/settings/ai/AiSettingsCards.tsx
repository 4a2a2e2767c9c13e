// The tab AI 助手: which model service answers, and how much time it takes by default.

import { useState } from 'react'
import type { AiSettingsView } from '../../../../shared/ai/settings'
import { useAppStore } from '../../../base/store'
import { useAnswer } from '../../../base/useAnswer'
import type { PreferencesProps } from '../SettingsPage'
import { AiProviderSettingsCard } from './AiProviderSettingsCard'
import { AnswerTierSettingsCard } from './AnswerTierSettingsCard'

export function AiSettingsCards(props: PreferencesProps) {
  const { value: current, replace } = useAnswer('getAiSettings')
  /** What this window has chosen. While the user fetches a key for it, another window may choose another service: the key
   *  must not end up there. */
  const [chosen, setChosen] = useState(current)
  if (current && !chosen) setChosen(current)
  const settings = current?.provider === chosen?.provider ? current : chosen
  function showSaved(saved: AiSettingsView) {
    setChosen(saved)
    replace(saved)
    // The assistant may stand beside this page.
    useAppStore.getState().markDataChanged()
  }
  return (
    <>
      {settings && <AiProviderSettingsCard settings={settings} inUse={current?.provider} onSaved={showSaved} />}
      {current && <AnswerTierSettingsCard {...props} service={current} />}
    </>
  )
}
