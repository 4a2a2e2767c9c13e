import { ClipboardPaste, Trash2 } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { labelFact } from '../../../shared/folders/caseRecords'
import type { FactMethod, FolderFact, FolderFactInput } from '../../../shared/folders/folders'
import { useAnswer } from '../../base/useAnswer'
import { AddForm } from '../../ui/AddForm'
import { Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { toastUndo } from '../../ui/toast'
import { changeMatter } from '../changeMatter'
import { heading, type TabProps } from './folderActions'
import { KeyDateRows } from './KeyDateRows'
import styles from './detail.module.css'

const FACT_FIELDS = [
  { label: '字段名', placeholder: '字段（如 争议焦点）' },
  { label: '字段内容', placeholder: '内容' },
]
const ORIGINS: Record<FactMethod, string> = { rule: '本机', llm: '整理', manual: '手填' }

export function FolderRecordsTab({ detail: { folder, facts, events }, actions }: TabProps) {
  const { value: owners, reload } = useAnswer('listFactOwners', folder.id)
  const askAgain = useEffectEvent(reload)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other facts may have other owners.
  useEffect(() => askAgain(), [facts])
  const save = (fact: FolderFactInput) =>
    actions.run(() => changeMatter(folder.id, () => kestrane.saveFolderFact(folder.id, fact)))
  async function remove(fact: FolderFact) {
    await actions.run(async () => {
      await changeMatter(folder.id, () => kestrane.deleteFolderFact(folder.id, fact.id))
      toastUndo(`已删除「${fact.field}」`, () => save(fact))
    })
  }
  const keyDates = events.filter(({ kind }) => kind === 'anchor')
  return (
    <>
      <Panel>
        <PanelHeading title={heading('案件事实', facts.length)}>
          <Button variant="quiet" isSmall onClick={actions.pasteShorthand}>
            <ClipboardPaste />
            粘贴速记
          </Button>
        </PanelHeading>
        <Hint>
          从材料里反向生成，不用填表。标「本机」的由规则识别并校验过（证件号验校验位），标「整理」的由模型从速记或材料里整理，都可以删。
        </Hint>
        {facts.length === 0 && (
          <p className={styles.none}>还没有。粘一段接待记录进来，当事人信息、金额、日期会被认出来。</p>
        )}
        <Rows isWhole className={styles.facts}>
          {facts.map((fact) => (
            <Row
              key={fact.id}
              name={
                <>
                  {labelFact(fact.field, owners?.[fact.id])}　<b>{fact.value}</b>
                </>
              }
              place={[ORIGINS[fact.method] ?? ORIGINS.manual, fact.source && `出处：${fact.source}`]
                .filter(Boolean)
                .join(' · ')}
              actions={
                <IconButton
                  icon={<Trash2 />}
                  isSmall
                  label="删除"
                  aria-label={`删除${fact.field}`}
                  onClick={() => void remove(fact)}
                />
              }
            />
          ))}
        </Rows>
        <AddForm
          place={`fact ${folder.id}`}
          fields={FACT_FIELDS}
          buttonLabel="手工加一条"
          onAdd={(field = '', value = '') => save({ field, value })}
        />
      </Panel>
      {keyDates.length > 0 && (
        <Panel>
          <PanelHeading title="时间线" />
          <KeyDateRows keyDates={keyDates} />
        </Panel>
      )}
    </>
  )
}
