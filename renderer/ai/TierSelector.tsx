// The choice of an answer tier, beside the button that starts a task.

import { Info } from 'lucide-react'
import {
  AI_TIERS,
  type AiTier,
  ONE_MODEL_DESCRIPTION,
  type TierGate,
  tierBlockMessage,
  tierCopy,
} from '../../shared/ai/tiers'
import { useExperiment } from '../base/usage'
import { useAnswer } from '../base/useAnswer'
import { IconButton } from '../ui/Button'
import { classNames } from '../ui/classNames'
import { Popover, usePopover } from '../ui/Popover'
import { SegmentedControl } from '../ui/SegmentedControl'
import styles from './TierSelector.module.css'

type TierSelectorProps = TierGate & { value: AiTier; onChange: (tier: AiTier) => void; className?: string }

export function TierSelector({ value, onChange, overseasDisabled, localOnly, className }: TierSelectorProps) {
  const { variant } = useExperiment('exp-tier-copy')
  const { anchor, toggle, close } = usePopover()
  const { value: settings } = useAnswer('getAiSettings')
  // Only the maker's gateway knows tiers.
  const isOneModel = settings !== null && settings.provider !== 'kestrane'
  function describe(tier: AiTier) {
    const copy = tierCopy(tier, variant)
    return isOneModel ? { ...copy, description: ONE_MODEL_DESCRIPTION } : copy
  }
  const options = AI_TIERS.map((tier) => {
    const { label, description } = describe(tier)
    const refusal = tierBlockMessage(tier, { overseasDisabled, localOnly })
    return { value: tier, label, hint: refusal ?? description, isDisabled: refusal !== null }
  })
  const { label, description } = describe(value)
  return (
    <span className={classNames(styles.selector, className)}>
      <SegmentedControl label="回答档位" isRadioGroup options={options} value={value} onSelect={onChange} />
      <IconButton icon={<Info />} label={`${label}档说明`} aria-expanded={anchor !== null} onClick={toggle} />
      {anchor && (
        <Popover anchor={anchor} onClose={close} label={`${label}档说明`} width={300}>
          <div className={styles.explanation}>
            <b>{label}档</b>
            <p>{description}</p>
            {isOneModel && <p>材料不能出境时，到设置的「AI 助手」里选境内的服务。</p>}
            {value === 'deep' && !isOneModel && (
              <p>模型不分国内外，由你自己选。材料不能出境时，到设置的「AI 助手」里打开「深度档不走境外通道」。</p>
            )}
          </div>
        </Popover>
      )}
    </span>
  )
}
