import { MessageCircleQuestionMark } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmptyState } from '../../ui/EmptyState'
import { Row, Rows } from '../../ui/Rows'
import { Sheet } from '../../ui/Sheet'
import { SearchAssistant } from './SearchAssistant'
import styles from './talk.module.css'

const QA_EXAMPLE_QUESTIONS = [
  '试用期最长可以约定多久？试用期工资有什么底线？',
  '竞业限制的补偿金和期限有哪些强制性规定？',
  '房屋租赁合同没有登记备案，效力受影响吗？',
]

type QaStartProps = { onAsk: (question: string) => void; children: ReactNode }

/** Before the first question. */
export function QaStart({ onAsk, children }: QaStartProps) {
  return (
    <Sheet hasText className={styles.start}>
      <EmptyState
        icon={<MessageCircleQuestionMark />}
        title="问一个具体的法律问题"
        hint="先在本机法库与笔记中检索，再基于检索到的材料作答；材料不足会如实说明。"
      />
      <SearchAssistant />
      <Rows>
        {QA_EXAMPLE_QUESTIONS.map((question) => (
          <Row key={question} name={question} onSelect={() => onAsk(question)} />
        ))}
      </Rows>
      <div className={styles.composer}>{children}</div>
    </Sheet>
  )
}
