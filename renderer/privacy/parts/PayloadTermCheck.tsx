import CHARACTERS from 'opencc-js/dict/TSCharacters'
import { useMemo, useState } from 'react'
import { createSimplifier } from '../../../shared/base/simplified'
import type { MaskAudit } from '../../../shared/privacy/egress'
import { UNSEEN_MARKUP } from '../../../shared/privacy/unseenMarkup'
import { toneClass } from '../../ui/arrangement'
import { SearchField } from '../../ui/fields'
import { remedyFor, TermActions } from './TermActions'
import styles from './PayloadTermCheck.module.css'

/** `payload` is the whole text, also where only its beginning is shown. */
type PayloadTermCheckProps = Pick<MaskAudit, 'payload' | 'isPlain' | 'isLocal' | 'hasImage'> & {
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

/** Says of any word whether it stands in an outgoing text. */
export function PayloadTermCheck({ payload, isPlain, isLocal, hasImage, onAdded }: PayloadTermCheckProps) {
  const [typed, setTyped] = useState('')
  const word = typed.trim()
  // The address of a link may hold the word, or part it.
  const texts = useMemo(() => [payload, payload.replace(MARKUP, '')].map(asHeard), [payload])
  const heard = asHeard(word)
  // Signs alone are looked for as they are.
  const count = word ? Math.max(...(heard ? texts : [payload]).map((text) => text.split(heard || word).length - 1)) : 0
  const remedy = remedyFor({ isPlain })
  const way = isLocal
    ? '这次没有离开电脑；本机的模型照原文读，名单对它不起作用。'
    : onAdded
      ? `${remedy}后点「重新脱敏」，本次就生效。`
      : `${remedy}后，下次发送即生效。`
  const absent = hasImage ? '文字里没有出现；图片里的内容没有查。' : '未出现：这个词没有随材料发出。'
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
          <p role="status" className={toneClass(count > 0 && !isLocal ? 'danger' : hasImage ? 'warning' : 'success')}>
            {count > 0 ? `仍在文中出现 ${count} 次——这个词没有被替换。${way}` : absent}
          </p>
          {count > 0 && !isLocal && <TermActions key={word} word={word} canAddTerm={!isPlain} onAdded={onAdded} />}
        </div>
      )}
    </div>
  )
}

const toSimplified = createSimplifier(CHARACTERS)

const MARKUP = new RegExp(UNSEEN_MARKUP, 'gi')

/** What may stand within a word: blanks and line ends, marks of bold and coloured words, quotation marks, brackets, dashes and
 *  emoji. What ends a clause parts two words, and 5% isn't 5. */
const SIGNS =
  /[\s\p{Cf}\p{Pd}\p{Ps}\p{Pe}\p{Pi}\p{Pf}\p{Extended_Pictographic}"'`*~=_|<>\\/·•]|(?<=\d),(?=\d)|\.(?![\s\d])/gu

/** In whatever signs, widths and letters a word leaves, it is the one that was typed. */
function asHeard(text: string): string {
  return toSimplified(text.normalize('NFKC')).toLowerCase().replace(SIGNS, '')
}
