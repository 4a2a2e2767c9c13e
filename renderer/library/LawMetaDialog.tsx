import type { Law } from '../../shared/library/laws'
import { useTyped } from '../base/typedTexts'
import { DialogButtons } from '../ui/DialogButtons'
import { Modal } from '../ui/Modal'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { type LawMeta, LawMetaFields } from './LawMetaFields'

type LawMetaDialogProps = {
  /** Without one a new law is made. */
  law?: Law
  onClose: () => void
  onSaved: (law: Law) => void
}

const PLACEHOLDERS = {
  title: '中华人民共和国XX法',
  officialId: '主席令第XX号，可留空',
  category: '法律 / 行政法规 / 司法解释 / 法律解释 / 修正案 / 监察法规',
  issuingAuthority: '全国人民代表大会',
}

export function LawMetaDialog({ law, onClose, onSaved }: LawMetaDialogProps) {
  const { value: meta, type: setMeta, forget, giveUp } = useTyped(`law ${law?.id ?? ''}`, toMeta(law))
  const close = () => void giveUp(onClose)
  const [save, isSaving] = useAction(async () => {
    if (!meta.title.trim()) return toast('请填写法规名称', { tone: 'danger' })
    const saved = law ? await kestrane.updateLaw(law.id, meta) : await kestrane.createLaw(meta)
    forget()
    toast(law ? '法规信息已更新' : '法规已创建，可以开始添加法条')
    onSaved(saved)
  }, '保存没有完成，请再试一次')
  return (
    <Modal
      title={law ? '编辑法规信息' : '新建法规'}
      onClose={close}
      footer={<DialogButtons onCancel={close} onConfirm={save} isBusy={isSaving} />}
    >
      <LawMetaFields meta={meta} onChange={setMeta} placeholders={PLACEHOLDERS} />
    </Modal>
  )
}

function toMeta(law?: Law): LawMeta {
  return {
    title: law?.title ?? '',
    officialId: law?.officialId ?? '',
    category: law?.category ?? '',
    issuingAuthority: law?.issuingAuthority ?? '',
    promulgationDate: law?.promulgationDate ?? '',
    effectiveDate: law?.effectiveDate ?? '',
    status: law?.status || 'effective',
  }
}
