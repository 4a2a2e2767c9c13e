// What a draft is made of: whose case, which document, and what the material doesn't tell.

import { X } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { DRAFT_TEMPLATES, draftTypesByCategory } from '../../../shared/drafts/builtinTemplates'
import type { SavedDraftTemplate } from '../../../shared/drafts/draftTemplate'
import { type DraftTemplate, readDraftTemplate } from '../../../shared/drafts/draftTemplate'
import { describeRecords } from '../../../shared/folders/caseRecords'
import type { Folder } from '../../../shared/folders/folders'
import { TierSelector } from '../../ai/TierSelector'
import { useAnswerTier } from '../../ai/useAnswerTier'
import { useAnswer } from '../../base/useAnswer'
import { describeFolder } from '../../folders/describeFolder'
import { Actions, Choice, Choices, FieldRow, Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { Panel } from '../../ui/Panel'
import { HoverActions } from '../../ui/Rows'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { changeSetup, type SetupValues, shownFacts, useDrafts } from '../draftStore'
import { chooseFolder } from '../openDraft'
import { NO_MATERIAL_NOTICE, startDraft, stopDraft } from '../writeDraft'
import styles from './setup.module.css'

type FoldersProps = {
  /** Null until they are read. */
  folders: Folder[] | null
  onFoldersChanged: (folders: Folder[]) => void
}

export function DraftSetup({ folders, onFoldersChanged }: FoldersProps) {
  const setup = useDrafts((state) => state.setup)
  const isBusy = useDrafts(({ isPreparing, draft }) => isPreparing || draft?.isWriting === true)
  const isDraftOpen = useDrafts((state) => state.draft !== null)
  const { tier, setTier, gate } = useAnswerTier('draft')
  const { value: saved, replace: replaceSaved } = useAnswer('listDraftTemplates')
  const templates = readTemplates(saved ?? [])
  // Typed facts belong to the folder that was shown beside them, also when that is gone.
  const folder = setup.folderId === undefined ? folders?.[0] : folders?.find(({ id }) => id === setup.folderId)
  const { value: detail } = useAnswer(folder ? 'getFolderDetail' : null, folder?.id ?? '')
  const { value: owners } = useAnswer(folder ? 'listFactOwners' : null, folder?.id ?? '')
  const known = detail ? describeRecords(detail, owners ?? {}) : ''
  const facts = shownFacts(setup, known)
  // What is typed before the case is read, or while it is empty, takes the place of nothing.
  const begunWith = setup.begunWith ?? (known || undefined)
  const write = (words: Partial<SetupValues>) => changeSetup({ ...words, folderId: folder?.id ?? setup.folderId })
  const template = templates.find(({ id }) => id === setup.templateId)?.template ?? DRAFT_TEMPLATES[setup.docType]
  const [start] = useAction(
    async () => folder && startDraft({ folder, template, facts, tier }),
    '没有读到案件夹里的材料，起草没有开始。请再试一次',
  )
  return (
    <Panel>
      <Choices>
        <Choice title="案件夹">
          <select
            aria-label="选择案件夹"
            className={styles.folder}
            value={folder?.id ?? ''}
            onChange={(event) => chooseFolder(event.target.value)}
          >
            {!folder && <option value="">{folders?.length === 0 ? '还没有案件夹' : '选择案件夹'}</option>}
            {folders?.map((choice) => (
              <option key={choice.id} value={choice.id}>
                {choice.name}（{describeFolder(choice)}）
              </option>
            ))}
          </select>
          {folder && folder.articleCount + folder.noteCount === 0 && !facts.trim() && <Hint>{NO_MATERIAL_NOTICE}</Hint>}
          {folders?.length === 0 && <NewFolder onFoldersChanged={onFoldersChanged} />}
        </Choice>
        <Choice title="文书类型">
          <DocTypes isOwnChosen={template !== DRAFT_TEMPLATES[setup.docType]} />
        </Choice>
        {templates.length > 0 && (
          <Choice title="我的模板">
            <OwnTemplates
              templates={templates}
              onDeleted={(id) => replaceSaved((list) => list.filter((row) => row.id !== id))}
            />
          </Choice>
        )}
        <div className={styles.words}>
          <Choice title="补充案情要点">
            <textarea
              rows={5}
              aria-label="补充案情要点"
              placeholder="补充案情要点（当事人、时间线、关键事实……材料里没有的这里写）"
              value={facts}
              onChange={(event) => write({ facts: event.target.value, begunWith })}
            />
          </Choice>
          <Choice title="诉求或目的">
            <textarea
              rows={5}
              aria-label="诉求或目的"
              placeholder="诉求/目的（起诉状写诉讼请求，律师函写要求事项）"
              value={setup.demand}
              onChange={(event) => write({ demand: event.target.value })}
            />
          </Choice>
        </div>
        <Actions>
          {isBusy ? (
            // The second click of a double click was meant for what stood here before.
            <Button onClick={({ detail }) => detail < 2 && stopDraft()}>停止</Button>
          ) : (
            <Button variant="primary" disabled={!folder} onClick={() => void start()}>
              开始起草
            </Button>
          )}
          <TierSelector value={tier} onChange={setTier} {...gate} />
          {isDraftOpen && (
            <Button variant="quiet" onClick={() => useDrafts.setState({ isSetupOpen: false })}>
              返回当前草稿
            </Button>
          )}
        </Actions>
      </Choices>
    </Panel>
  )
}

function NewFolder({ onFoldersChanged }: Pick<FoldersProps, 'onFoldersChanged'>) {
  const [name, setName] = useState('')
  const [createFolderFromDraftPage, isBusy] = useAction(async () => {
    const wanted = name.trim()
    if (!wanted) {
      toast('先给案件夹起个名', { tone: 'danger' })
      return
    }
    const created = await kestrane.createFolder({ name: wanted, description: '' })
    onFoldersChanged(await kestrane.listFolders())
    changeSetup({ folderId: created.id })
    toast(`已建立「${wanted}」，法条与笔记可随时在各页「加入案件夹」`)
  }, '创建没有完成，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    void createFolderFromDraftPage()
  }
  return (
    <form onSubmit={submit}>
      <FieldRow className={styles.folder}>
        <input
          type="text"
          aria-label="新案件夹名称"
          placeholder="案件夹名称，如：张某劳动争议"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <Button type="submit" disabled={isBusy}>
          新建案件夹
        </Button>
      </FieldRow>
    </form>
  )
}

function DocTypes({ isOwnChosen }: { isOwnChosen: boolean }) {
  const docType = useDrafts((state) => state.setup.docType)
  return (
    <div className={styles.types}>
      {draftTypesByCategory().map(({ category, label, items }) => (
        <div key={category} className={styles.group}>
          <small>{label}</small>
          <Chips label={label}>
            {items.map((item) => (
              <Chip
                key={item.id}
                label={item.label}
                isPressed={!isOwnChosen && item.id === docType}
                onToggle={() => changeSetup({ docType: item.id, templateId: null })}
              />
            ))}
          </Chips>
        </div>
      ))}
    </div>
  )
}

type OwnTemplate = Omit<SavedDraftTemplate, 'template'> & { template: DraftTemplate }

/** A damaged one is left out. */
function readTemplates(saved: SavedDraftTemplate[]): OwnTemplate[] {
  return saved.flatMap((row) => {
    const template = readDraftTemplate(row.template)
    return template ? [{ ...row, template }] : []
  })
}

type OwnTemplatesProps = { templates: OwnTemplate[]; onDeleted: (templateId: string) => void }

function OwnTemplates({ templates, onDeleted }: OwnTemplatesProps) {
  const chosenId = useDrafts((state) => state.setup.templateId)
  const [deleteUserTemplate] = useAction(async ({ id, name }: OwnTemplate) => {
    if (!(await confirmDialog(`删除模板「${name}」？已用它起草的草稿不受影响。`))) return
    await kestrane.deleteDraftTemplate(id)
    onDeleted(id)
    if (id === useDrafts.getState().setup.templateId) changeSetup({ templateId: null })
    toast('模板已删除')
  }, '模板没有删除，请再试一次')
  return (
    <Chips label="我的模板">
      {templates.map((template) => (
        <span key={template.id} className={styles.template} data-hover>
          <Chip
            label={template.name}
            isPressed={template.id === chosenId}
            onToggle={() => changeSetup({ templateId: template.id, docType: baseTypeOf(template) })}
          />
          <HoverActions>
            <IconButton
              icon={<X />}
              label={`删除模板「${template.name}」`}
              isSmall
              onClick={() => void deleteUserTemplate(template)}
            />
          </HoverActions>
        </span>
      ))}
    </Chips>
  )
}

/** One from a later version may name a type that this one lacks. */
function baseTypeOf({ baseType }: OwnTemplate) {
  const types = draftTypesByCategory().flatMap(({ items }) => items)
  return types.find(({ id }) => id === baseType)?.id ?? 'complaint'
}
