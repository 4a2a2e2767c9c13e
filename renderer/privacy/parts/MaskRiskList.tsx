// The words in an outgoing text that may still name somebody, and what the user can do about each.

import { Check } from 'lucide-react'
import { useState } from 'react'
import type { MaskRisk } from '../../../shared/privacy/egress'
import type { MaskTermList } from '../../../shared/privacy/maskTermLists'
import { useAppStore } from '../../base/store'
import { toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import styles from './MaskRiskList.module.css'

const LISTS = {
  maskForceTerms: { told: '已加入强制化名', mark: '已加入名单' },
  maskRedactTerms: { told: '已设为永不发送', mark: '已设为永不发送' },
}

/** It lies over the dialog's buttons, and the row says the same. */
const TOAST_MS = 1500

type MaskRiskListProps = {
  risks: MaskRisk[]
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

export function MaskRiskList({ risks, onAdded }: MaskRiskListProps) {
  const [handled, setHandled] = useState<Record<string, MaskTermList>>({})
  const [add] = useAction(async (list: MaskTermList, word: string) => {
    await kestrane.addMaskTerm(list, word)
    setHandled((old) => ({ ...old, [word]: list }))
    toast(`${LISTS[list].told}：${word}${onAdded ? '' : '（下次发送生效）'}`, { duration: TOAST_MS })
    // The settings page may stand behind the dialog.
    useAppStore.getState().markDataChanged()
    onAdded?.()
  }, '这个词没有加入名单，请再试一次')

  return (
    <ul className={styles.risks}>
      {risks.map(({ text, reason, canAddTerm }) => {
        const list = handled[text]
        return (
          <li key={text}>
            <div>
              <b>{text}</b>
              <small>{reason}</small>
            </div>
            {list ? (
              <span role="status" className={styles.mark}>
                <Check className={toneClass('success')} aria-hidden="true" />
                {LISTS[list].mark}
              </span>
            ) : (
              <>
                {canAddTerm && (
                  <Button
                    isSmall
                    title="换成化名发出，结果里换回原词"
                    aria-label={`加入名单：${text}`}
                    onClick={() => add('maskForceTerms', text)}
                  >
                    加入名单
                  </Button>
                )}
                <Button
                  variant="quiet"
                  isSmall
                  title="换成【已隐去】发出且不换回——模型和结果里都看不到它"
                  aria-label={`永不发送：${text}`}
                  onClick={() => add('maskRedactTerms', text)}
                >
                  永不发送
                </Button>
              </>
            )}
          </li>
        )
      })}
    </ul>
  )
}
