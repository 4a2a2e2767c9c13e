// The law library: the laws on the user's desk.

import { LayoutGrid, List, TriangleAlert } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router'
import type { Law } from '../../shared/library/laws'
import { FileDropZone } from '../app/FileDropZone'
import { DROP_LAW_IMPORT_HINT, isImportablePath } from '../app/fileDrops'
import { existingPage } from '../app/pagePaths'
import { Button } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { SearchField } from '../ui/fields'
import { keepChoice } from '../ui/keepChoice'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { SegmentedControl } from '../ui/SegmentedControl'
import { Toolbar } from '../ui/Toolbar'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { useSettled } from '../ui/useSettled'
import { CategoryChips } from './desk/CategoryChips'
import { DeskHealthNotice } from './desk/DeskHealthNotice'
import { DeskLaws, type DeskLayout } from './desk/DeskLaws'
import { describeDesk, describeRegions, filterDesk } from './desk/deskFilter'
import { PinnedLawStrip, PinningHint } from './desk/PinnedLaws'
import { type Desk, useDesk } from './desk/useDesk'
import { LawImportPreviewDialog } from './import/LawImportPreviewDialog'
import { type LawImport, useLawImport } from './import/useLawImport'
import { LawMetaDialog } from './LawMetaDialog'

const LAYOUTS = [
  { value: 'list', label: '紧凑列表', icon: <List /> },
  { value: 'grid', label: '卡片视图', icon: <LayoutGrid /> },
] as const
const LAW_VIEW_KEY = 'kestrane-law-view'

export function LawLibraryPage() {
  const navigate = useNavigate()
  const desk = useDesk()
  const [isCreating, setCreating] = useState(false)
  const comparePage = existingPage('/compare')
  const lawImport = useLawImport()
  const [pickFiles] = useAction(
    async () => lawImport.add(await kestrane.pickLawDocuments()),
    '没有打开选择窗口，请再试一次',
  )
  return (
    <FileDropZone
      accepts={isImportablePath}
      hint={DROP_LAW_IMPORT_HINT}
      invitation="松开即可导入法规文档（docx / doc / pdf / pages）"
      onDrop={lawImport.add}
    >
      <PageScroll>
        <PageHeader
          title="国家法律法规库"
          subtitle={
            lawImport.isReading ? '正在读文件里的文字…' : '拖入 Word / PDF / Pages / 文本或法规 JSON 即可批量导入。'
          }
        >
          <Button variant="primary" onClick={() => pickFiles()}>
            导入法规
          </Button>
          <Button onClick={() => setCreating(true)}>新建</Button>
          {comparePage && <Button onClick={() => navigate(comparePage)}>对照阅读</Button>}
        </PageHeader>
        {desk.laws && <DeskView desk={desk} laws={desk.laws} />}
        {isCreating && (
          <LawMetaDialog
            onClose={() => setCreating(false)}
            onSaved={({ id }) => {
              setCreating(false)
              void navigate(`/law/${id}`)
            }}
          />
        )}
      </PageScroll>
      <ImportDialog lawImport={lawImport} onChanged={desk.reloadDesk} />
    </FileDropZone>
  )
}

type ImportDialogProps = { lawImport: LawImport; onChanged: () => void }

function ImportDialog({ lawImport: { preview, pendingCount, close }, onChanged }: ImportDialogProps) {
  const navigate = useNavigate()
  if (!preview) return null
  return (
    <LawImportPreviewDialog
      key={preview.filePath}
      preview={preview}
      pendingCount={pendingCount}
      onClose={() => {
        close({ keepsQueue: true })
        onChanged()
      }}
      onImported={(lawId) => {
        const droppedCount = close({ keepsQueue: false })
        if (droppedCount > 0) toast(`已取消剩余 ${droppedCount} 个文件的导入`)
        void navigate(`/law/${lawId}`)
      }}
      onAbortQueue={() => {
        toast(`已停止批量导入，跳过了 ${close({ keepsQueue: false }) + 1} 个文件`)
        onChanged()
      }}
    />
  )
}

function DeskView({ desk, laws }: { desk: Desk; laws: Law[] }) {
  const [text, setText] = useState('')
  const [chip, setChip] = useState('全部')
  const [layout, setLayout] = useState<DeskLayout>(() =>
    localStorage.getItem(LAW_VIEW_KEY) === 'grid' ? 'grid' : 'list',
  )
  const wanted = useSettled(text.trim())
  const shown = useMemo(() => filterDesk(laws, chip, wanted), [laws, chip, wanted])
  function chooseLayout(value: DeskLayout) {
    setLayout(value)
    keepChoice(LAW_VIEW_KEY, value)
  }
  return (
    <>
      <Toolbar
        search={<SearchField label="筛选法规" placeholder="筛选法规名称、发文机关" value={text} onChange={setText} />}
        count={wanted ? `${shown.length} / ${laws.length} 部` : describeDesk(laws, desk.summary)}
        countHint={describeRegions(desk.summary)}
      >
        <SegmentedControl isIconOnly label="排列" options={LAYOUTS} value={layout} onSelect={chooseLayout} />
      </Toolbar>
      <CategoryChips laws={laws} chosen={chip} onChoose={setChip} />
      {!wanted && <DeskHealthNotice laws={desk.archived} />}
      {!wanted && chip === '全部' && <PinnedLawStrip laws={laws} />}
      <PinningHint laws={laws} onPin={desk.pinPracticeAreaLaws} />
      {shown.length > 0 ? (
        <DeskLaws laws={shown} layout={layout} actions={desk.actions} />
      ) : (
        <EmptyState
          icon={<TriangleAlert />}
          title={laws.length > 0 ? `没有匹配“${wanted}”的本地法规` : '法律库还是空的，导入或新建一部法规开始'}
        />
      )}
      {desk.edited && (
        <LawMetaDialog
          law={desk.edited}
          onClose={() => desk.setEdited(null)}
          onSaved={(law) => {
            desk.setEdited(null)
            desk.change(law)
          }}
        />
      )}
    </>
  )
}
