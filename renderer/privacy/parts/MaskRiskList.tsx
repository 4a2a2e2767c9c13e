// The words in an outgoing text that may still name somebody, and what the user can do about each.

import type { MaskRisk } from '../../../shared/privacy/egress'
import { Disclosure } from '../../ui/Disclosure'
import { TermActions } from './TermActions'
import styles from './MaskRiskList.module.css'

type MaskRiskListProps = {
  risks: MaskRisk[]
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

const SHOWN_RISKS = 8

export function MaskRiskList({ risks, onAdded }: MaskRiskListProps) {
  const more = risks.slice(SHOWN_RISKS)
  return (
    <>
      <RiskRows risks={risks.slice(0, SHOWN_RISKS)} onAdded={onAdded} />
      {more.length > 0 && (
        <Disclosure label={`另有 ${more.length} 处`}>
          <RiskRows risks={more} onAdded={onAdded} />
        </Disclosure>
      )}
    </>
  )
}

function RiskRows({ risks, onAdded }: MaskRiskListProps) {
  return (
    <ul className={styles.risks}>
      {risks.map(({ text, reason, canAddTerm }) => (
        <li key={text}>
          <div>
            <b>{text}</b>
            <small>{reason}</small>
          </div>
          <TermActions word={text} canAddTerm={canAddTerm} onAdded={onAdded} />
        </li>
      ))}
    </ul>
  )
}
