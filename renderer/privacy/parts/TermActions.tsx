// What the user can do about a word that would leave as it is.

import { Check } from 'lucide-react'
import { useState } from 'react'
import type { MaskTermList } from '../../../shared/privacy/maskTermLists'
import { useAppStore } from '../../base/store'
import { toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import styles from './TermActions.module.css'

const LISTS = {
  maskForceTerms: { told: '已加入强制化名', mark: '已加入名单' },
  maskRedactTerms: { told: '已设为永不发送', mark: '已设为永不发送' },
}

/** It lies over the dialog's buttons, and the row says the same. */
const TOAST_MS = 1500

/** The remedy for a word that was left, as its button calls it. */
export function remedyFor({ isPlain }: { isPlain?: boolean }): string {
  return isPlain ? '设为永不发送' : '加入名单'
}

type TermActionsProps = {
  word: string
  /** It may go out as a pseudonym. */
  canAddTerm: boolean
  /** For a request that can still be masked anew. */
  onAdded?: () => void
}

export function TermActions({ word, canAddTerm, onAdded }: TermActionsProps) {
  const [list, setList] = useState<MaskTermList | null>(null)
  const [add] = useAction(async (chosen: MaskTermList) => {
    await kestrane.addMaskTerm(chosen, word)
    setList(chosen)
    toast(`${LISTS[chosen].told}：${word}${onAdded ? '' : '（下次发送生效）'}`, { duration: TOAST_MS })
    // The settings page may stand behind the dialog.
    useAppStore.getState().markDataChanged()
    onAdded?.()
  }, '这个词没有加入名单，请再试一次')

  if (list) {
    return (
      <span role="status" className={styles.mark}>
        <Check className={toneClass('success')} aria-hidden="true" />
        {LISTS[list].mark}
      </span>
    )
  }
  return (
    <>
      {canAddTerm && (
        <Button
          isSmall
          title="换成化名发出，结果里换回原词"
          aria-label={`加入名单：${word}`}
          onClick={() => add('maskForceTerms')}
        >
          加入名单
        </Button>
      )}
      <Button
        variant="quiet"
        isSmall
        title="换成【已隐去】发出且不换回——模型和结果里都看不到它"
        aria-label={`永不发送：${word}`}
        onClick={() => add('maskRedactTerms')}
      >
        永不发送
      </Button>
    </>
  )
}
