import { CalendarPlus, ClipboardPaste, FolderSearch, Plus } from 'lucide-react'
import { pickUrgent } from '../../../shared/folders/dueState'
import { AskAssistantCard } from '../../ai/AskAssistantCard'
import { FolderSkillSuggestions } from '../../skills/FolderSkillSuggestions'
import { ActionCard } from '../../ui/ActionCard'
import { Columns, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Panel, PanelHeading } from '../../ui/Panel'
import { DeadlineCard, HearingCard } from './DeadlineCard'
import { bindDir } from './FolderDirsCard'
import { dismissNewFiles, FolderFileRows } from './FolderFiles'
import { FolderSummaryPanel } from './FolderSummaryPanel'
import { heading, openDates, type TabProps, tellNoneOpen } from './folderActions'
import styles from './detail.module.css'

const SHOWN_DEADLINES = 4
const SHOWN_FILES = 6

export function FolderOverviewTab({ detail, actions }: TabProps) {
  const { folder, events, facts, dirs, articles, notes, newFiles, newFileCount } = detail
  const isEmpty = [events, facts, dirs, articles, notes].every((list) => list.length === 0)
  if (isEmpty) return <StartView detail={detail} actions={actions} />

  const deadlines = pickUrgent(openDates(detail), SHOWN_DEADLINES)
  return (
    <>
      <FolderSummaryPanel detail={detail} actions={actions} />
      <Panel>
        <PanelHeading title={heading('临近期限', openDates(detail).length)}>
          <Button variant="quiet" isSmall onClick={actions.addKeyDate}>
            <Plus />
            加关键日期
          </Button>
          {events.some(({ kind }) => kind === 'deadline') && (
            <Button variant="quiet" isSmall onClick={() => actions.openTab('deadlines')}>
              全部期限
            </Button>
          )}
        </PanelHeading>
        {deadlines.length > 0 ? (
          <Columns>
            {deadlines.map((event) =>
              event.kind === 'anchor' ? (
                <HearingCard key={event.id} event={event} />
              ) : (
                <DeadlineCard key={event.id} folderId={folder.id} event={event} actions={actions} />
              ),
            )}
          </Columns>
        ) : (
          <Hint>
            {tellNoneOpen(detail)}
            加一个关键日期（判决书送达日、知道权利受损之日…），期限会按法条算出来，每条都能点开核对依据。
          </Hint>
        )}
      </Panel>
      {newFiles.length > 0 && (
        <Panel>
          <PanelHeading title={`待办：${newFileCount} 个新文件`}>
            <Button
              variant="quiet"
              isSmall
              onClick={() => void actions.run(() => dismissNewFiles(folder.id, newFiles))}
            >
              都知道了
            </Button>
          </PanelHeading>
          <FolderFileRows files={newFiles.slice(0, SHOWN_FILES)} actions={actions} />
          {newFileCount > SHOWN_FILES && <Hint>另有 {newFileCount - SHOWN_FILES} 个，在「材料」里找。</Hint>}
        </Panel>
      )}
      <Panel>
        <PanelHeading title="最新材料">
          <Button variant="quiet" isSmall onClick={() => actions.openTab('material')}>
            全部材料
          </Button>
        </PanelHeading>
        <p className={styles.counts}>
          <span>
            <b>{articles.length}</b> 条法条
          </span>
          <span>
            <b>{notes.length}</b> 条笔记
          </span>
          {dirs.length > 0 && (
            <span>
              <b>{folder.fileCount}</b> 个卷宗文件
            </span>
          )}
          {facts.length > 0 && (
            <span>
              <b>{facts.length}</b> 条案件事实
            </span>
          )}
        </p>
        {articles.length + notes.length === 0 && (
          <Hint>在阅读页点法条上的「案件夹」，或在笔记卡片上点「加入案件夹」，即可收纳。</Hint>
        )}
      </Panel>
      <AskAssistantCard
        bot="folder-bot"
        folderId={folder.id}
        hint="要它按送达日排期限、把材料整理进案件夹，或导出日程。"
      />
      <FolderSkillSuggestions key={folder.id} folderId={folder.id} facts={facts} />
    </>
  )
}

function StartView({ detail: { folder }, actions }: TabProps) {
  return (
    <Panel>
      <PanelHeading title="先把材料放进来" />
      <Hint>
        不用建档式录入。最省事的做法是把与当事人的微信记录整段粘进来，Kestrane会认出当事人信息；连接模型后还会认出关键日期，确认后期限自动算好。
      </Hint>
      <div className={styles.ways}>
        <ActionCard
          icon={<ClipboardPaste />}
          title="粘贴速记"
          hint="微信记录、会谈笔记、庭审速记都行"
          onSelect={actions.pasteShorthand}
        />
        <ActionCard
          icon={<FolderSearch />}
          title="绑定卷宗文件夹"
          hint="按文件名检索，新文件会列出来；不读文件内容"
          onSelect={() => void bindDir(folder.id, actions)}
        />
        <ActionCard
          icon={<CalendarPlus />}
          title="手工加关键日期"
          hint="比如判决书送达日，期限按法条算出来"
          onSelect={actions.addKeyDate}
        />
      </div>
    </Panel>
  )
}
