import {
  Briefcase,
  CalendarCog,
  Check,
  Download,
  Ellipsis,
  FileSearch,
  Paperclip,
  Sparkles,
  Trash2,
} from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { ActionCard } from '../ActionCard'
import { Actions, Choice, Columns, FactTable, FieldRow, Hint, Panels, Ref, Refs } from '../arrangement'
import { Button, IconButton, Star } from '../Button'
import { Chip, Chips } from '../Chips'
import { Composer } from '../Composer'
import { Answer, Question, SourceMark } from '../Conversation'
import { Disclosure } from '../Disclosure'
import { EmptyState } from '../EmptyState'
import { Entry } from '../Entry'
import { Field, QuietSelect, SearchField } from '../fields'
import { LawRef } from '../LawRef'
import { MarkdownView } from '../MarkdownView'
import { Matter } from '../Matter'
import { Options } from '../Options'
import { Panel, PanelHeading } from '../Panel'
import { Progress } from '../Progress'
import { Proposal } from '../Proposal'
import { Row, Rows } from '../Rows'
import { SegmentedControl } from '../SegmentedControl'
import { CheckField, SettingLine } from '../SettingLine'
import { Steps } from '../Steps'
import { Toolbar } from '../Toolbar'
import { WorkBar } from '../WorkBar'
import styles from './Gallery.module.css'

const noop = () => {}

export function PieceSamples() {
  return (
    <Panels>
      <Lists />
      <Matters />
      <Talk />
      <Tasks />
      <Settings />
    </Panels>
  )
}

function Sample({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Panel className={styles.stack}>
      <PanelHeading title={title} />
      {children}
    </Panel>
  )
}

function Lists() {
  const [query, setQuery] = useState('')
  const [tag, setTag] = useState('全部')
  const more = <IconButton icon={<Ellipsis />} label="更多操作" isSmall />
  return (
    <Sample title="清单">
      <Toolbar
        search={<SearchField label="筛选" placeholder="筛选名称" value={query} onChange={setQuery} />}
        count="案头 3202 部 · 其中地方性法规 1864 部"
      >
        <QuietSelect aria-label="排序">
          <option>最近更新</option>
          <option>标题</option>
        </QuietSelect>
        <Button>新建笔记</Button>
      </Toolbar>
      <Chips label="标签">
        {['全部', '#违约金', '#举证责任'].map((label, index) => (
          <Chip
            key={label}
            label={label}
            count={index ? index * 5 : undefined}
            isPressed={label === tag}
            onToggle={() => setTag(label)}
          />
        ))}
        <Chip label="青屿建材" onRemove={noop} />
      </Chips>
      <Rows aria-label="文件">
        <Row name="一审民事判决书（2026）云0105民初4172号.pdf" facts="1.8 MB" actions={more} onSelect={noop} />
        <Row
          name="青屿建材诉临川置业买卖合同纠纷"
          place="一审把违约金调低，拟上诉；代理原告"
          facts="6 条法条 · 4 条笔记"
          to="#"
        />
        <Row name="不能打开的一行" facts="2026-12-21" />
      </Rows>
      <Columns>
        <ul aria-label="笔记">
          <Entry
            title="违约金过高由谁举证"
            mark={<Star isSet label="取消星标" isSmall />}
            time="12-21 09:40"
            text="主张过高的一方先举出初步证据；守约方再就实际损失说明。合同编通则解释第六十四条、第六十五条一起看。"
            place="民法典 第五百八十五条 · #违约金"
            isCurrent
            onSelect={noop}
          />
          <Entry text="判决书由公司前台签收，上诉期从哪天起算？" place="12-20" actions={more} onSelect={noop} />
        </ul>
        <ul aria-label="结果">
          <Entry
            isLarge
            title="第五百八十五条"
            text="当事人可以约定一方违约时应当根据违约情况向对方支付一定数额的违约金。"
            place="法条 · 民法典 · 第八章 违约责任"
            onSelect={noop}
          />
        </ul>
      </Columns>
    </Sample>
  )
}

function Matters() {
  const actions = (
    <>
      <IconButton icon={<Check />} label="标记为已完成" isSmall />
      <IconButton icon={<CalendarCog />} label="改这条期限的日期" isSmall />
    </>
  )
  return (
    <Sample title="期限与意见">
      <Columns>
        <Matter state="已过期 2 天" tone="danger" date="2026-12-21" title="管辖权异议裁定上诉期" actions={actions}>
          <LawRef href="#law">中华人民共和国民事诉讼法第一百七十一条第2款</LawRef>
          <Hint>期限最后一日若是法定休假日可顺延，这里取较早的日期；以法院通知为准。</Hint>
          <Disclosure label="点开核对推算过程" openLabel="收起推算过程">
            <ol>
              <li>起算点：裁定书送达之日 2026-12-11</li>
              <li>第 10 日为 2026-12-21</li>
            </ol>
          </Disclosure>
        </Matter>
        <Matter state="还有 3 天" tone="warning" date="2026-12-26" title="民事一审判决上诉期" actions={actions} />
        <Matter state="还有 647 天" tone="quiet" date="2028-09-30" title="普通诉讼时效" />
      </Columns>
      <Refs>
        <Ref kind="解释" onOpen={noop}>
          合同编通则解释 第六十五条
        </Ref>
        <Ref kind="适用前提" onOpen={noop}>
          第五百七十七条
        </Ref>
      </Refs>
    </Sample>
  )
}

function Talk() {
  const [text, setText] = useState('')
  const [tier, setTier] = useState('fast')
  return (
    <Sample title="问答">
      <Question>对方说违约金太高要求调低，法院一般怎么处理？</Question>
      <Answer>
        <MarkdownView
          isLarge
          text="**对方可以请求调低，但要自己先举证。**约定的违约金超过实际损失百分之三十的，法院一般会认定为过高。"
        />
        <p>
          恶意违约的一方请求减少的，一般不予支持
          <SourceMark number={3} hint="点击查看原文" onOpen={noop} />
          ，见
          <LawRef isBlue href="#law">
            民法典第五百八十五条
          </LawRef>
          。
        </p>
      </Answer>
      <Composer
        label="输入法律问题"
        value={text}
        onChange={setText}
        onSend={() => setText('')}
        placeholder="继续追问…"
        hint="追问会带上上一轮回答 · Enter 发送"
        tools={
          <>
            <IconButton icon={<Paperclip />} label="附上文件或截图" isSmall />
            <SegmentedControl
              isRadioGroup
              label="回答档位"
              options={[
                { value: 'fast', label: '快答' },
                { value: 'deep', label: '深度' },
                { value: 'long', label: '长文' },
              ]}
              value={tier}
              onSelect={setTier}
            />
          </>
        }
      />
      <Columns>
        <ActionCard
          icon={<Sparkles />}
          title="检索助手"
          hint="要它自己去查法条与类案，再整理成笔记。"
          onSelect={noop}
        />
        <ActionCard icon={<Briefcase />} title="案件助手" hint="把送达日算成期限，写进案件夹。" onSelect={noop} />
      </Columns>
    </Sample>
  )
}

function Tasks() {
  return (
    <Sample title="任务">
      <WorkBar title="建材买卖合同（终稿）.docx" status="买卖合同 · 18 条 · 6,214 字">
        <Button variant="quiet">更换文件</Button>
        <Button variant="primary">开始审查</Button>
      </WorkBar>
      <Progress
        name="上海市地方性法规"
        value={302}
        max={471}
        status="302 / 471 部"
        actions={<Button isSmall>停止</Button>}
      />
      <Progress name="正在读取文件" />
      <Steps
        steps={[
          { id: '1', state: 'done', title: '已核算期限，未写入案件', result: '民事一审判决上诉期，2026-12-26 届满' },
          { id: '2', state: 'failed', title: '读取附件', result: '这个文件读不出文字' },
          { id: '3', state: 'running', title: '查找类案' },
          { id: '4', state: 'asking', title: '等待你确认' },
          { id: '5', state: 'waiting', title: '整理成笔记' },
        ]}
      />
      <Proposal
        isBlocking
        title="需要你确认：要改本机数据"
        before="甲方应于收货后30日内付款。"
        after="甲方应于收货并验收合格后15日内付款。"
        actions={
          <>
            <Button variant="primary">允许这次</Button>
            <Button>拒绝</Button>
          </>
        }
      />
      <EmptyState
        takesFiles
        icon={<FileSearch />}
        title="把合同拖到这里"
        hint="支持 Word、PDF 与文本；文件只在本机读取。"
        actions={<Button variant="primary">选择合同文件</Button>}
      />
    </Sample>
  )
}

function Settings() {
  const [provider, setProvider] = useState('a')
  const [isOn, setOn] = useState(true)
  return (
    <Sample title="设置">
      <SettingLine label="AI 历史" hint="生成的报告与问答存档只存本机，不再需要时可一键清除。">
        <Button>
          <Trash2 />
          清除 AI 历史
        </Button>
      </SettingLine>
      <Options
        label="模型服务"
        options={[
          { value: 'a', label: '云端服务', note: '免费额度', hint: '新用户不用先付钱；也扛超长文本' },
          { value: 'b', label: '自定义服务', hint: '任何兼容接口' },
        ]}
        value={provider}
        onSelect={setProvider}
      />
      <Columns>
        <Field label="密钥（已保存）">
          <FieldRow>
            <input type="password" placeholder="粘贴新密钥可更换" />
            <Button>清除</Button>
          </FieldRow>
        </Field>
        <Choice title="导出">
          <Actions>
            <Button variant="quiet" isSmall>
              <Download />
              台账
            </Button>
          </Actions>
        </Choice>
      </Columns>
      <CheckField label="发送前预览" hint="：每次请求先给你看一眼，再决定发不发。" isChecked={isOn} onChange={setOn} />
      <FactTable
        facts={[
          { label: '请求', value: '128 次' },
          { label: '合计', value: '400.5k Token' },
          { label: '最近一次', value: '12月23日 10:42' },
        ]}
      />
    </Sample>
  )
}
