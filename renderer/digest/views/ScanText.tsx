import { Disclosure } from '../../ui/Disclosure'
import { Sheet } from '../../ui/Sheet'
import styles from './views.module.css'

/** What was recognised in a scan, to be held beside the paper. */
export function ScanText({ label, text }: { label: string; text: string }) {
  return (
    <Disclosure label={label}>
      <Sheet hasText className={styles.scan}>
        {text}
      </Sheet>
    </Disclosure>
  )
}
