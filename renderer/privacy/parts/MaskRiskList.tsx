// The words in an outgoing text that may still name somebody, and what the user can do about each.

import type { MaskRisk } from '../../../shared/privacy/egress'
import { TermActions } from './TermActions'
import styles from './MaskRiskList.module.css'

type MaskRiskListProps = {
  risks: MaskRisk[]
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

export function MaskRiskList({ risks, onAdded }: MaskRiskListProps) {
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
