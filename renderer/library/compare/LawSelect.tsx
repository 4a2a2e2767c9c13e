// A choice among thousands of laws: the list is narrowed down by a few characters of the title.

import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, memo, useMemo, useState } from 'react'
import { holdsInOrder } from '../../../shared/library/holdsInOrder'
import type { Law } from '../../../shared/library/laws'
import { SearchField } from '../../ui/fields'
import { LongList } from '../../ui/LongList'
import { Popover, PopoverItem, PopoverNote, usePopover } from '../../ui/Popover'
import { useSettled } from '../../ui/useSettled'
import { shortLawTitle } from '../shortLawTitle'
import styles from './LawSelect.module.css'

type LawSelectProps = {
  laws: readonly Law[]
  /** Empty for none. */
  lawId: string
  onChange: (lawId: string) => void
}

const LEAST_LIST_WIDTH = 360
const NO_LAW = { id: '', title: '选择法规…' }
type Choice = Pick<Law, 'id' | 'title'>

export function LawSelect({ laws, lawId, onChange }: LawSelectProps) {
  const { anchor, toggle, close } = usePopover()
  const { title } = laws.find(({ id }) => id === lawId) ?? NO_LAW
  return (
    <>
      <button
        type="button"
        aria-label={`选择法规：${title}`}
        aria-expanded={anchor !== null}
        title={title}
        className={styles.select}
        onClick={toggle}
      >
        <span>{shortLawTitle(title)}</span>
        <ChevronDown />
      </button>
      {anchor && (
        <Popover
          anchor={anchor}
          onClose={close}
          label="选择法规"
          width={Math.max(LEAST_LIST_WIDTH, anchor.width)}
          align="start"
        >
          <LawList
            laws={laws}
            lawId={lawId}
            onChoose={(id) => {
              close()
              onChange(id)
            }}
          />
        </Popover>
      )}
    </>
  )
}

function LawList({ laws, lawId, onChoose }: { laws: readonly Law[]; lawId: string; onChoose: (id: string) => void }) {
  const [text, setText] = useState('')
  const wanted = useSettled(text.trim())
  const choices = useMemo(() => findLaws(laws, wanted), [laws, wanted])
  function chooseFirst(event: KeyboardEvent) {
    const [first] = findLaws(laws, text.trim())
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !text.trim() || !first) return
    // Else the same press opens the list again: the focus goes back to its button.
    event.preventDefault()
    onChoose(first.id)
  }
  return (
    <>
      <SearchField
        label="筛选法规"
        placeholder="输入法规名称"
        autoFocus
        value={text}
        onChange={setText}
        onKeyDown={chooseFirst}
        className={styles.filter}
      />
      <LongList items={choices}>
        {(law) => <LawItem law={law} isChosen={law.id === lawId} onChoose={onChoose} />}
      </LongList>
      {choices.length === 0 && <PopoverNote>案头没有名称相符的法规</PopoverNote>}
    </>
  )
}

/** The shortest title comes first: who types 公司法 means the law, not what interprets it. */
function findLaws(laws: readonly Law[], text: string): readonly Choice[] {
  if (!text) return [NO_LAW, ...laws]
  const found = laws.filter(({ title }) => title.includes(text))
  const named = found.length > 0 ? found : laws.filter(({ title }) => holdsInOrder(title, text))
  return named.sort((one, other) => one.title.length - other.title.length)
}

type LawItemProps = { law: Choice; isChosen: boolean; onChoose: (id: string) => void }

const LawItem = memo(function LawItem({ law, isChosen, onChoose }: LawItemProps) {
  return (
    <li>
      <PopoverItem isCurrent={isChosen} onClick={() => onChoose(law.id)}>
        {law.title}
      </PopoverItem>
    </li>
  )
})
