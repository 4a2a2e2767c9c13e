// The tab AI 助手: which model service answers, and how much time it takes by default.

import type { AiSettingsView } from '../../../../shared/ai/settings'
import { useAppStore } from '../../../base/store'
import { useAnswer } from '../../../base/useAnswer'
import type { PreferencesProps } from '../SettingsPage'
import { AiProviderSettingsCard } from './AiProviderSettingsCard'
import { AnswerTierSettingsCard } from './AnswerTierSettingsCard'

export function AiSettingsCards(props: PreferencesProps) {
  const { value: settings, replace } = useAnswer('getAiSettings')
  function showSaved(saved: AiSettingsView) {
    replace(saved)
    // The assistant may stand beside this page.
    useAppStore.getState().markDataChanged()
  }
  return (
    <>
      {settings && <AiProviderSettingsCard settings={settings} onSaved={showSaved} />}
      <AnswerTierSettingsCard {...props} isServiceAbroad={settings?.provider === 'openrouter'} />
    </>
  )
}
