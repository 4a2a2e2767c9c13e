// The user's own words to mask, for all AI features.

import type { FormEvent } from 'react'
import type { Preferences } from '../../../shared/app/app'
import { type MaskTermList, readMaskTerms, refuseMaskTerm, soundMaskTerms } from '../../../shared/privacy/maskTermLists'
import { useTyped } from '../../base/typedTexts'
import { useAnswer } from '../../base/useAnswer'
import { FieldRow, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { toast, toastUndo } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SettingsCard, SettingsPart } from './SettingsCard'
import styles from './MaskTermsCard.module.css'

type MaskTermsCardProps = { preferences: Preferences | null; onStored: (preferences: Preferences) => void }

export function MaskTermsCard({ preferences, onStored }: MaskTermsCardProps) {
  return (
    <SettingsCard title="自定规则">
      <p>
        两张表对<strong>全部 AI 功能</strong>生效，
        加完即存、下一次发送起算；你电脑上的模型除外，它收到的是原文。某个案子的当事人不用填这里——在案件夹里建
        「当事人名册」即可。
      </p>
      {preferences?.aiMaskIdentifiers === false && (
        <p>
          <span className={toneClass('warning')}>
            「发送前脱敏」已关闭：发给模型时，强制化名和当事人名册都不起作用，只有永不发送照常隐去。
          </span>
        </p>
      )}
      <SettingsPart>
        <p>
          <strong>强制化名</strong>：这些词一定换成化名再发出，模型返回后换回原词。用于识别漏掉的当事人、项目代号。
        </p>
        <MaskTermListEditor
          list="maskForceTerms"
          terms={soundMaskTerms(preferences?.maskForceTerms)}
          placeholder="如：星海项目"
          addLabel="加入强制化名"
          onStored={onStored}
        />
      </SettingsPart>
      <KeptNames />
      <SettingsPart>
        <p>
          <strong>永不发送</strong>：这些词换成「【已隐去】」发出且<strong>不换回来</strong>，
          结果里也看不到。用于商业秘密这类宁可让模型缺一块的内容。
        </p>
        <MaskTermListEditor
          list="maskRedactTerms"
          terms={soundMaskTerms(preferences?.maskRedactTerms)}
          placeholder="如：内部代号 A-7"
          addLabel="加入永不发送"
          onStored={onStored}
        />
      </SettingsPart>
    </SettingsCard>
  )
}

/** Whom other texts or files may still name though his case is gone. */
function KeptNames() {
  const { value: names, replace } = useAnswer('listKeptNames')
  const [forget] = useAction(
    async (name: string) => replace(await kestrane.forgetKeptName(name)),
    '没有删除，请再试一次',
  )
  if (!names?.length) return null
  return (
    <SettingsPart>
      <p>
        <strong>已删案件的当事人</strong>：其他材料里可能还提到他们，所以继续化名。不需要时可以删掉。
      </p>
      <Chips label="已删案件的当事人">
        {names.map(({ value }) => (
          <Chip key={value} label={value} removeLabel={`不再化名 ${value}`} onRemove={() => void forget(value)} />
        ))}
      </Chips>
    </SettingsPart>
  )
}

type MaskTermListEditorProps = Pick<MaskTermsCardProps, 'onStored'> & {
  list: MaskTermList
  terms: string[]
  placeholder: string
  addLabel: string
}

function MaskTermListEditor({ list, terms, placeholder, addLabel, onStored }: MaskTermListEditorProps) {
  // Whoever goes on without adding it finds it here, and not on the list.
  const { value: typed, type: setTyped } = useTyped(`mask-term ${list}`, '')
  const [add] = useAction(async (word: string) => {
    onStored(await kestrane.addMaskTerm(list, word))
    setTyped('')
  }, '词条没有保存，请再试一次')
  const [remove] = useAction(async (word: string) => {
    onStored(await kestrane.removeMaskTerm(list, word))
    toastUndo(`已删除「${word}」`, async () => onStored(await kestrane.addMaskTerm(list, word)))
  }, '词条没有删除，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    const refusal = readMaskTerms(typed).map(refuseMaskTerm).find(Boolean)
    if (refusal) toast(refusal, { tone: 'danger' })
    else void add(typed)
  }
  return (
    <div className={styles.editor}>
      {terms.length > 0 && (
        <Chips label={addLabel.replace('加入', '')}>
          {terms.map((term) => (
            <Chip key={term} label={term} removeLabel={`删除 ${term}`} onRemove={() => void remove(term)} />
          ))}
        </Chips>
      )}
      <form onSubmit={submit}>
        <FieldRow className={styles.field}>
          <input
            type="text"
            aria-label={addLabel}
            placeholder={placeholder}
            value={typed}
            onChange={(event) => setTyped(event.target.value)}
          />
          <Button type="submit">{addLabel}</Button>
        </FieldRow>
      </form>
    </div>
  )
}
