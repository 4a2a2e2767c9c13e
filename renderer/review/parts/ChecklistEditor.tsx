// The points that a review of this type of contract goes through: some left out for once, others added for good.

import { Trash2 } from 'lucide-react'
import type { ChecklistItem } from '../../../shared/review/report'
import { AddForm } from '../../ui/AddForm'
import { Actions, Hint } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { Button, IconButton } from '../../ui/Button'
import { Panel, PanelHeading } from '../../ui/Panel'
import { HoverActions } from '../../ui/Rows'
import { CheckField } from '../../ui/SettingLine'
import { toast, toastExportResult, toastUndo } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { toggleItem } from './reviewDesk'
import styles from './review.module.css'

type ChecklistEditorProps = {
  contractType: string
  checklist: ChecklistItem[]
  disabledIds: string[]
  /** The user's own points have changed. */
  onReload: () => void
}

export function ChecklistEditor({ contractType, checklist, disabledIds, onReload }: ChecklistEditorProps) {
  const [deleteItem] = useAction(async ({ id, title, description }: ChecklistItem) => {
    await kestrane.deleteReviewChecklistItem(id)
    onReload()
    toastUndo(`已删除「${title}」`, async () => {
      await kestrane.addReviewChecklistItem(contractType, title, description)
      onReload()
    })
  }, '没有删除，请再试一次')
  return (
    <Panel>
      <PanelHeading title="审查清单" />
      <ul className={styles.checklist}>
        {checklist.map((item) => (
          <li key={item.id} data-hover>
            <CheckField
              label={item.title}
              hint={
                <>
                  {item.isCustom && <Badge>自定义</Badge>} {item.description}
                </>
              }
              isChecked={!disabledIds.includes(item.id)}
              onChange={() => toggleItem(item.id)}
            />
            {item.isCustom && (
              <HoverActions>
                <IconButton icon={<Trash2 />} label="删除该自定义条目" isSmall onClick={() => void deleteItem(item)} />
              </HoverActions>
            )}
          </li>
        ))}
      </ul>
      <NewItem contractType={contractType} onReload={onReload} />
      <ChecklistFiles contractType={contractType} onReload={onReload} />
    </Panel>
  )
}

type ListProps = Pick<ChecklistEditorProps, 'contractType' | 'onReload'>

const POINT_FIELDS = [
  { label: '新增审查点名称', placeholder: '新增审查点（如：结算账期不得超过 60 天）' },
  { label: '审查要求', placeholder: '审查要求（选填）', isOptional: true },
]

function NewItem({ contractType, onReload }: ListProps) {
  async function add(title = '', requirement = '') {
    await kestrane.addReviewChecklistItem(contractType, title, requirement || title)
    onReload()
    toast('已添加审查条目，下次审查该类合同时自动生效')
  }
  return <AddForm place={`checklist ${contractType}`} fields={POINT_FIELDS} buttonLabel="添加" onAdd={add} />
}

function ChecklistFiles({ contractType, onReload }: ListProps) {
  const [exportItems] = useAction(async () => {
    const result = await kestrane.exportReviewChecklist(contractType)
    toastExportResult(result)
  }, '清单没有导出，请再试一次')
  const [importItems] = useAction(async () => {
    const result = await kestrane.importReviewChecklist(contractType)
    if (result.status === 'failed') toast(result.message, { tone: 'danger' })
    if (result.status !== 'success') return
    onReload()
    toast(result.message ?? '', { tone: result.added > 0 ? 'success' : 'default' })
  }, '清单没有导入，请再试一次')
  return (
    <Actions className={styles.checklistFiles}>
      <Button variant="quiet" isSmall onClick={() => void exportItems()}>
        导出自定义清单
      </Button>
      <Button variant="quiet" isSmall onClick={() => void importItems()}>
        导入清单文件
      </Button>
      <Hint>只含自定义条目；同名条目导入时自动跳过。</Hint>
    </Actions>
  )
}
