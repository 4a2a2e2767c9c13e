// The parties of the case. Every name here is replaced by a pseudonym before anything reaches a model service.

import { Building2, Plus, UserRound, X } from 'lucide-react'
import type { FolderSubject, FolderSubjectInput } from '../../../shared/folders/folders'
import { useAnswer } from '../../base/useAnswer'
import { AddForm } from '../../ui/AddForm'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { QuietSelect } from '../../ui/fields'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { toastUndo } from '../../ui/toast'
import { heading, type TabProps } from './folderActions'
import styles from './detail.module.css'

const SUBJECT_FIELDS = [
  { label: '当事人姓名或企业全称', placeholder: '当事人姓名或企业全称' },
  { label: '角色（选填）', placeholder: '角色（选填，如原告）', isOptional: true },
]

export function FolderSubjectRoster({ detail: { folder, subjects, subjectSuggestions }, actions }: TabProps) {
  const { value: preferences } = useAnswer('getPreferences')
  const add = (input: FolderSubjectInput) => actions.run(() => kestrane.addFolderSubject(folder.id, input))
  const remove = (subject: FolderSubject) =>
    actions.run(async () => {
      await kestrane.removeFolderSubject(folder.id, subject.value)
      toastUndo(`已将「${subject.value}」移出名册；别处还提到的，发送前仍会化名`, () => add(subject))
    })
  return (
    <Panel>
      <PanelHeading title={heading('当事人名册', subjects.length)} />
      {preferences?.aiMaskIdentifiers === false ? (
        <Hint className={toneClass('warning')}>「发送前脱敏」已关闭，名册里的主体会以真名发给云端模型。</Hint>
      ) : (
        <Hint>
          名册里的主体发给云端模型之前统一换成化名（李某、甲公司），结果回来再换回真名。
          <b>在全部 AI 功能里都生效，不限这个案件夹</b>
          ——同一个人跨材料、跨会话是同一个化名。名册只存在本机。
        </Hint>
      )}
      <Rows isWhole className={styles.roster}>
        {subjects.map((subject) => (
          <SubjectRow
            key={subject.value}
            subject={subject}
            onRole={(role) => void add({ ...subject, role })}
            onSwitch={() => void add({ ...subject, kind: subject.kind === 'person' ? 'company' : 'person' })}
            onRemove={() => void remove(subject)}
          />
        ))}
      </Rows>
      {subjectSuggestions.length > 0 && (
        <div className={styles.suggested}>
          <Hint>从材料里认出：</Hint>
          {subjectSuggestions.map((suggestion) => (
            <Button
              key={suggestion.value}
              variant="quiet"
              isSmall
              title="加入名册"
              onClick={() => void add({ value: suggestion.value, kind: suggestion.kind })}
            >
              <Plus />
              {suggestion.value}
            </Button>
          ))}
        </div>
      )}
      <AddForm
        place={`subject ${folder.id}`}
        fields={SUBJECT_FIELDS}
        buttonLabel="加入名册"
        onAdd={(value = '', role = '') => add({ value, role })}
      />
    </Panel>
  )
}

/** Those by which court forms find their parties. Any other can be typed below the list. */
const ROLES = ['原告', '被告', '第三人', '上诉人', '被上诉人', '申请人', '被申请人', '申请执行人', '被执行人']

type SubjectRowProps = {
  subject: FolderSubject
  onRole: (role: string) => void
  onSwitch: () => void
  onRemove: () => void
}

function SubjectRow({ subject: { value, kind, role }, onRole, onSwitch, onRemove }: SubjectRowProps) {
  const isPerson = kind === 'person'
  return (
    <Row
      name={value}
      place={isPerson ? '自然人' : '公司'}
      actions={
        <>
          <IconButton
            icon={isPerson ? <UserRound /> : <Building2 />}
            isSmall
            label={isPerson ? '按自然人化名（李某）· 点击改为公司' : '按公司化名（甲公司）· 点击改为自然人'}
            aria-label="切换化名风格"
            onClick={onSwitch}
          />
          <IconButton icon={<X />} isSmall label="移出名册" aria-label={`将 ${value} 移出名册`} onClick={onRemove} />
        </>
      }
    >
      <QuietSelect aria-label={`${value} 的角色`} value={role} onChange={({ target }) => onRole(target.value)}>
        <option value="">选角色</option>
        {[...new Set([...ROLES, role])].filter(Boolean).map((name) => (
          <option key={name}>{name}</option>
        ))}
        <optgroup label="我方当事人">
          {ROLES.map((name) => `${name}（委托人）`).map((name) => name !== role && <option key={name}>{name}</option>)}
        </optgroup>
      </QuietSelect>
    </Row>
  )
}
