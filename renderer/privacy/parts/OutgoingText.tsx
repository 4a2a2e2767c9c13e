// The text of a request: the user's material, a search in all of it, and folded behind them what the program tells the model.

import type { MaskAudit } from '../../../shared/privacy/egress'
import { Disclosure } from '../../ui/Disclosure'
import { PayloadTermCheck } from './PayloadTermCheck'
import { PayloadText } from './PayloadText'
import styles from './OutgoingText.module.css'

type OutgoingTextProps = {
  audit: MaskAudit
  /** In place of a material too long to be read. */
  shownMaterial?: string
  /** Of each text. */
  className?: string
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

export function OutgoingText({ audit, shownMaterial, className, onAdded }: OutgoingTextProps) {
  const { payload, materialStart } = audit
  return (
    <div className={styles.text}>
      <PayloadTermCheck {...audit} onAdded={onAdded} />
      <PayloadText text={shownMaterial ?? payload.slice(materialStart)} className={className} />
      {materialStart > 0 && (
        <Disclosure label="程序随材料附上的固定说明" openLabel="收起固定说明">
          <PayloadText text={payload.slice(0, materialStart)} className={className} />
        </Disclosure>
      )}
    </div>
  )
}
