// The tab AI 助手: which model service answers, and how much time it takes by default.

import { useAnswer } from '../../../base/useAnswer'
import type { PreferencesProps } from '../SettingsPage'
import { AiProviderSettingsCard } from './AiProviderSettingsCard'
import { AnswerTierSettingsCard } from './AnswerTierSettingsCard'

export function AiSettingsCards(props: PreferencesProps) {
  const { value: settings, replace } = useAnswer('getAiSettings')
  return (
    <>
      {settings && <AiProviderSettingsCard settings={settings} onSaved={replace} />}
      <AnswerTierSettingsCard {...props} isServiceAbroad={settings?.provider === 'openrouter'} />
    </>
  )
}
