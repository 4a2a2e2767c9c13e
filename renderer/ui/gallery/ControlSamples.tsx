import { Copy, Ellipsis, FileText, Pencil, Pin, Plus, Scale, StickyNote, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { LAW_STATUS_OPTIONS } from '../../library/lawStatus'
import { ActionMenu } from '../ActionMenu'
import { Badge } from '../Badge'
import { Button, IconButton } from '../Button'
import { confirmDialog } from '../ConfirmDialog'
import { DialogButtons } from '../DialogButtons'
import { DateField, Field, SearchField, TextField } from '../fields'
import { Spinner } from '../LoadingScreen'
import { Modal } from '../Modal'
import { Panel, PanelHeading } from '../Panel'
import { SegmentedControl } from '../SegmentedControl'
import { StatTile } from '../StatTile'
import { toast } from '../toast'
import styles from './Gallery.module.css'

export function ControlSamples() {
  return (
    <>
      <Buttons />
      <div className={styles.columns}>
        <Fields />
        <Laws />
      </div>
      <Overlays />
    </>
  )
}

function Buttons() {
  const [view, setView] = useState('list')
  return (
    <Panel>
      <PanelHeading title="按钮">
        <a href="#links">全部案件夹</a>
      </PanelHeading>
      <div className={styles.row}>
        <Button variant="primary">保存</Button>
        <Button>取消</Button>
        <Button variant="danger">删除</Button>
        <Button variant="quiet">
          <Plus />
          新建笔记
        </Button>
        <Button disabled>
          <Spinner />
          正在检查…
        </Button>
        <Button variant="primary" disabled>
          全部下载
        </Button>
        <Button variant="quiet" isSmall>
          <Copy />
          复制
        </Button>
        <IconButton icon={<Pin />} label="置顶" />
        <IconButton icon={<Pin />} label="置顶" isActive />
        <IconButton icon={<Pin />} label="置顶" isDisabled disabledHint="已经置顶" />
        <SegmentedControl
          label="排列"
          options={[
            { value: 'list', label: '紧凑列表' },
            { value: 'grid', label: '卡片视图' },
          ]}
          value={view}
          onSelect={setView}
        />
        <kbd>Ctrl+K</kbd>
      </div>
    </Panel>
  )
}

function Fields() {
  const [title, setTitle] = useState('演示市集市管理条例（演示文本）')
  const [date, setDate] = useState('2026-03-01')
  const [oldDate, setOldDate] = useState('2024年1月')
  const [filter, setFilter] = useState('')
  return (
    <Panel className={styles.stack}>
      <SearchField label="筛选法规" placeholder="筛选法规名称、发文机关" value={filter} onChange={setFilter} />
      <TextField label="法规名称" value={title} onChange={setTitle} />
      <DateField label="施行日期" value={date} onChange={setDate} />
      <DateField label="公布日期" value={oldDate} onChange={setOldDate} />
      <Field label="效力状态">
        <select>
          {LAW_STATUS_OPTIONS.map(({ value, label }) => (
            <option key={value}>{label}</option>
          ))}
        </select>
      </Field>
      <Field label="备注">
        <textarea placeholder="写点什么" />
      </Field>
      <label className={styles.row}>
        <input type="checkbox" defaultChecked />
        启动时检查新版本
      </label>
    </Panel>
  )
}

function Laws() {
  const items = [
    { label: '置顶', icon: <Pin />, onSelect: () => toast('已置顶') },
    { label: '编辑信息', icon: <Pencil />, onSelect: () => {} },
    { label: '移到回收站', icon: <Trash2 />, isDanger: true, onSelect: () => {} },
  ]
  return (
    <Panel className={styles.stack}>
      <div className={styles.tiles}>
        <StatTile icon={<Scale />} label="部法规" value="3,202" />
        <StatTile icon={<FileText />} label="条法条" value="140,033" />
        <StatTile icon={<StickyNote />} label="条笔记" value="58" />
        <StatTile icon={<Pin />} label="个案件夹" value="12" />
      </div>
      <ul className={styles.list}>
        {LAW_STATUS_OPTIONS.map(({ value, label, tone }) => (
          <li key={value}>
            <a href="#law">演示市河道保护条例（演示文本）</a>
            <Badge tone={tone}>{label}</Badge>
            <ActionMenu label="法规操作" icon={<Ellipsis />} items={items} />
          </li>
        ))}
      </ul>
      <div className={styles.row}>
        <Badge>128 条</Badge>
        <Badge tone="accent">指导案例</Badge>
      </div>
    </Panel>
  )
}

function Overlays() {
  const [isModalOpen, setModalOpen] = useState(false)
  async function remove() {
    if (await confirmDialog('永久删除该笔记？此操作无法撤销。')) toast('已删除', { tone: 'success' })
  }
  return (
    <Panel>
      <PanelHeading title="浮层" />
      <div className={styles.row}>
        <Button onClick={() => setModalOpen(true)}>对话框</Button>
        <Button onClick={remove}>确认</Button>
        <Button onClick={() => toast('已移到回收站', { action: { label: '撤销', onAction: () => {} } })}>提示</Button>
        <Button onClick={() => toast('已导出：/home/演示/民事起诉状.docx', { tone: 'success' })}>完成提示</Button>
        <Button onClick={() => toast('保存没有完成，请再试一次', { tone: 'danger' })}>失败提示</Button>
      </div>
      {isModalOpen && <SampleDialog onClose={() => setModalOpen(false)} />}
    </Panel>
  )
}

function SampleDialog({ onClose }: { onClose: () => void }) {
  const [name, setName] = useState('')
  const footer = <DialogButtons onCancel={onClose} onConfirm={onClose} label="建立案件夹" />
  return (
    <Modal title="新建案件夹" onClose={onClose} footer={footer}>
      <div className={styles.stack}>
        <TextField label="名称" value={name} onChange={setName} placeholder="如：甲公司诉乙公司买卖合同纠纷" />
        <Field label="我方地位">
          <select>
            <option>原告</option>
            <option>被告</option>
          </select>
        </Field>
        <Field label="说明">
          <textarea />
        </Field>
      </div>
    </Modal>
  )
}
