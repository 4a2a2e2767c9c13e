import type { SensitiveHit } from '../../../shared/privacy/egress'
import styles from './SensitiveCategoryHits.module.css'

/** The kinds of sensitive personal information in a text, which masking leaves as they are. */
export function SensitiveCategoryHits({ hits }: { hits: SensitiveHit[] }) {
  if (hits.length === 0) return null
  return (
    <section>
      <p>
        <strong>本次材料涉及法定敏感信息</strong>
        ——《个人信息保护法》第二十八条所说的敏感个人信息，以及违法犯罪记录。这类内容替换掉会毁掉案情，
        Kestrane不动它，请你自行判断。下列词也可能来自检索到的法条原文，不一定是当事人信息。
      </p>
      <ul className={styles.hits}>
        {hits.map(({ category, note, samples }) => (
          <li key={category}>
            <strong>{category}</strong>（{note}）：{samples.join('、')}
          </li>
        ))}
      </ul>
    </section>
  )
}
