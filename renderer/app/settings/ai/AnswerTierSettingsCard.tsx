// With which tier a new task starts, and whether the deep one may be used at all.

import { type AiSettingsView, placeOfService } from '../../../../shared/ai/settings'
import {
  AI_TIER_COPY,
  AI_TIERS,
  type AiTier,
  ONE_MODEL_DESCRIPTION,
  parseAiTier,
  tierBlockMessage,
} from '../../../../shared/ai/tiers'
import { PRIVACY_URL } from '../../../../shared/app/links'
import { forgetChosenTiers } from '../../../ai/useAnswerTier'
import { SegmentedControl } from '../../../ui/SegmentedControl'
import { CheckField, SettingLine } from '../../../ui/SettingLine'
import { toast } from '../../../ui/toast'
import { SettingsCard } from '../SettingsCard'
import type { PreferencesProps } from '../SettingsPage'

/** `service` is the one that answers. */
type TierCardProps = PreferencesProps & { service: AiSettingsView }

export function AnswerTierSettingsCard({ preferences, onChange, service }: TierCardProps) {
  // Elsewhere than at home every tier may leave the country, and no switch here can promise anything else.
  const place = placeOfService(service.provider, service.customBaseUrl)
  const isOneModel = service.provider !== 'kestrane'
  const defaultTier = parseAiTier(preferences?.aiDefaultTier)
  const gate = {
    overseasDisabled: preferences?.aiOverseasDisabled ?? false,
    localOnly: preferences?.aiLocalOnly ?? false,
  }
  const options = AI_TIERS.map((tier) => {
    const { label, description } = AI_TIER_COPY[tier]
    const refusal = tierBlockMessage(tier, gate)
    return {
      value: tier,
      label,
      hint: refusal ?? (isOneModel ? ONE_MODEL_DESCRIPTION : description),
      isDisabled: refusal !== null,
    }
  })

  async function chooseDefaultTier(tier: AiTier) {
    await onChange({ aiDefaultTier: tier })
    forgetChosenTiers()
    toast(`新任务默认用${AI_TIER_COPY[tier].label}档`)
  }

  async function changeOverseas(isDisabled: boolean) {
    const isDeepDefault = isDisabled && defaultTier === 'deep'
    await onChange({ aiOverseasDisabled: isDisabled, ...(isDeepDefault ? { aiDefaultTier: 'fast' } : {}) })
    if (!isDisabled) {
      toast(isOneModel ? '深度档可用' : '深度档可用：它经由境外模型服务，材料按隐私设置处理后出境')
      return
    }
    const promise = place === 'home' ? '，材料不会出境' : ''
    toast(`深度档已停用${promise}${isDeepDefault ? '；默认档位改回快答' : ''}`)
  }

  return (
    <SettingsCard title="回答档位">
      <SettingLine label="默认档位">
        <SegmentedControl
          label="默认档位"
          isRadioGroup
          options={options}
          value={defaultTier}
          onSelect={chooseDefaultTier}
        />
      </SettingLine>
      <p>
        {isOneModel ? ONE_MODEL_DESCRIPTION : AI_TIER_COPY[defaultTier].description}
        问答、审查、起草和解读的新任务按这一档起步；在那里另选过的，以那里为准。
      </p>
      <CheckField
        label="深度档不走境外通道"
        hint={OVERSEAS_HINTS[place]}
        isChecked={gate.overseasDisabled}
        onChange={changeOverseas}
      />
      <p>
        <a href={PRIVACY_URL} target="_blank" rel="noreferrer">
          看隐私政策
        </a>
      </p>
    </SettingsCard>
  )
}

const OVERSEAS_HINTS = {
  home: (
    <>
      ：开启后深度档停用，材料<b>不出境</b>。
    </>
  ),
  abroad: '：开启后深度档停用。现在选的 OpenRouter 在境外，其他档位的材料照样出境。',
  unknown: '：开启后深度档停用。其他档位的材料照样发往你填的那个地址，它在境外就会出境。',
}
