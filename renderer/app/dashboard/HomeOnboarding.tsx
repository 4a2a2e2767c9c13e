// The top of the home page: the first steps of a new user, or the AI features once a model is connected. What leads to a
// page appears with it.

import {
  Calculator,
  CalendarClock,
  FileSearch,
  FileText,
  Library,
  MessageCircleQuestion,
  Plug,
  Sparkles,
  X,
} from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useNavigate } from 'react-router'
import { isModelConnected } from '../../../shared/ai/settings'
import type { Dashboard } from '../../../shared/app/app'
import { hasPage } from '../../base/pagePaths'
import { useAppStore } from '../../base/store'
import { recordFeatureDiscovery, trackEventSafe } from '../../base/usage'
import { useAnswer } from '../../base/useAnswer'
import { ActionCard } from '../../ui/ActionCard'
import { Actions } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { keepChoice } from '../../ui/keepChoice'
import { Panel, PanelHeading } from '../../ui/Panel'
import { shortcutLabel } from '../../ui/platform'
import { formatCount } from '../../ui/text'
import styles from './HomeOnboarding.module.css'

const ONBOARDING_DISMISSED_KEY = 'kestrane-onboarding-dismissed'

type Way = { route: string; title: string; hint: string; icon: ReactNode }

const ONBOARDING_QUICK_CARDS: Way[] = [
  { route: '/review', title: '合同审查', hint: '拖入合同，逐条给出风险与改法', icon: <FileSearch /> },
  { route: '/qa', title: '法库问答', hint: '提问，答案可点回法条原文核查', icon: <MessageCircleQuestion /> },
  { route: '/digest', title: '文书解读', hint: '判决书提要点，并可作文书分析', icon: <FileText /> },
]

/** The assistant has no page: it opens beside this one. */
const ONBOARDING_CHIPS = [
  { feature: 'assistant', route: '', label: `总助手 ${shortcutLabel('J')}`, icon: <Sparkles /> },
  { feature: 'skills', route: '/skills', label: `技能与计算器 ${shortcutLabel('K')}`, icon: <Calculator /> },
  { feature: 'deadlines', route: '/folders', label: '案件夹的期限', icon: <CalendarClock /> },
]

export function HomeOnboarding({ stats }: { stats: Dashboard['stats'] }) {
  const { value: settings } = useAnswer('getAiSettings')
  const [isDismissed, setDismissed] = useState(() => localStorage.getItem(ONBOARDING_DISMISSED_KEY) === '1')
  if (!settings) return null
  if (isModelConnected(settings)) return <QuickCards />
  if (isDismissed) return null
  function dismiss() {
    setDismissed(true)
    keepChoice(ONBOARDING_DISMISSED_KEY, '1')
  }
  return <Welcome stats={stats} onDismiss={dismiss} />
}

function QuickCards() {
  const cards = ONBOARDING_QUICK_CARDS.filter(({ route }) => hasPage(route))
  if (cards.length === 0) return null
  return (
    <Panel className={styles.cards}>
      {cards.map(({ route, ...card }) => (
        <ActionCard key={route} to={route} {...card} />
      ))}
    </Panel>
  )
}

function Welcome({ stats, onDismiss }: { stats: Dashboard['stats']; onDismiss: () => void }) {
  const navigate = useNavigate()
  return (
    <Panel>
      <PanelHeading title="欢迎使用Kestrane">
        <IconButton icon={<X />} label="不再显示" isSmall onClick={onDismiss} />
      </PanelHeading>
      <p className={styles.lead}>三步就能上手。</p>
      <div className={styles.cards}>
        {listSteps(stats)
          .filter(({ route }) => hasPage(route))
          .map(({ key, route, ...step }) => (
            <ActionCard
              key={key}
              {...step}
              onSelect={() => {
                trackEventSafe('onboarding_step', { step: key, done: true })
                void navigate(route)
              }}
            />
          ))}
      </div>
      <Actions className={styles.more}>
        还可以试试：
        {ONBOARDING_CHIPS.filter(({ route }) => route === '' || hasPage(route)).map(
          ({ feature, route, label, icon }) => (
            <Button
              key={feature}
              variant="quiet"
              isSmall
              onClick={() => {
                recordFeatureDiscovery(feature, 'onboarding')
                if (route) void navigate(route)
                else useAppStore.getState().toggleAssistant()
              }}
            >
              {icon}
              {label}
            </Button>
          ),
        )}
      </Actions>
    </Panel>
  )
}

function listSteps({ lawCount, articleCount }: Dashboard['stats']): (Way & { key: string })[] {
  return [
    {
      key: 'library',
      route: '/laws',
      ...(lawCount > 0
        ? {
            title: '法律库已就绪',
            hint: `${formatCount(lawCount)} 部法规与司法解释、${formatCount(articleCount)} 条法条已在本机，断网也能全文检索；还缺的到法律库的「目录」里上架。`,
          }
        : { title: '法律库还是空的', hint: '到法律库的「目录」里上架，要联网；手上有法规文件，也可以在那里导入。' }),
      icon: <Library />,
    },
    {
      key: 'connect_model',
      route: '/settings?tab=ai',
      title: '连接一个模型（可选）',
      hint: '不接也能用：法库、检索、笔记、案件夹、导出都不需要模型。要用 AI 就填自己的密钥，请求直连厂商，合同不经我们服务器。',
      icon: <Plug />,
    },
    {
      key: 'try_review',
      route: '/review',
      title: '审一份合同试试',
      hint: '连上模型以后，拖入 Word / PDF，逐条给出风险与修改建议。',
      icon: <FileSearch />,
    },
  ]
}
