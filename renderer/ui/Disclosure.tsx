import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import styles from './Disclosure.module.css'

type DisclosureProps = {
  label: ReactNode
  /** While it is open. */
  openLabel?: ReactNode
  isOpenAtFirst?: boolean
  children: ReactNode
}

/** More, for who wants to check. What it hides is drawn when it is opened. */
export function Disclosure({ label, openLabel = label, isOpenAtFirst = false, children }: DisclosureProps) {
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  return (
    <details className={styles.disclosure} open={isOpen} onToggle={(event) => setOpen(event.currentTarget.open)}>
      <summary>
        <ChevronRight aria-hidden="true" />
        {isOpen ? openLabel : label}
      </summary>
      {isOpen && children}
    </details>
  )
}
