import { useMemo, useState } from 'react'
import { toneClass } from '../../ui/arrangement'
import { SearchField } from '../../ui/fields'
import { TermActions } from './TermActions'
import styles from './PayloadTermCheck.module.css'

type PayloadTermCheckProps = {
  /** The whole text, also where only its beginning is shown. */
  payload: string
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

/** Says of any word whether it stands in an outgoing text. */
export function PayloadTermCheck({ payload, onAdded }: PayloadTermCheckProps) {
  const [typed, setTyped] = useState('')
  const word = typed.trim()
  // A line that ends within a name, or a blank as print sets it, hides nobody.
  const text = useMemo(() => withoutBlanks(payload), [payload])
  const count = word ? text.split(withoutBlanks(word)).length - 1 : 0
  const way = onAdded ? '加入名单后点「重新脱敏」，本次就生效。' : '加入名单后，下次发送即生效。'
  return (
    <div className={styles.check}>
      <SearchField
        label="在发出的全文中查找"
        placeholder="输入当事人姓名，核对它是否已被替换"
        value={typed}
        onChange={setTyped}
      />
      {word && (
        <div className={styles.result}>
          <p role="status" className={toneClass(count > 0 ? 'danger' : 'success')}>
            {count > 0 ? `仍在文中出现 ${count} 次——这个词没有被替换。${way}` : '未出现：这个词没有随材料发出。'}
          </p>
          {count > 0 && <TermActions key={word} word={word} canAddTerm onAdded={onAdded} />}
        </div>
      )}
    </div>
  )
}

function withoutBlanks(text: string): string {
  return text.replace(/[\s\p{Cf}]/gu, '')
}
