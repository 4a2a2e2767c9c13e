// Pages of the three kinds that fill the window, to begin a new one from.

import { Plus } from 'lucide-react'
import { useState } from 'react'
import { Button } from '../Button'
import { Composer } from '../Composer'
import { Answer, Conversation, Question } from '../Conversation'
import { Entry } from '../Entry'
import { MarkdownView } from '../MarkdownView'
import { Pane, Panes, SidePanel } from '../Panes'
import { Sheet } from '../Sheet'
import { ReadingSample } from './ReadingSample'
import styles from './Gallery.module.css'

const noop = () => {}

/** A text with what one chooses from on its left and help on its right. */
export function TextPageSample() {
  return (
    <main className={styles.page}>
      <Panes>
        <Pane
          label="目录"
          kind="rail"
          width={180}
          head={<input type="search" aria-label="页内检索" placeholder="页内检索" />}
        >
          <ul>
            {['第一章 总则', '第二章 押金', '第三章 附则'].map((title, index) => (
              <Entry key={title} text={title} isCurrent={index === 1} onSelect={noop} />
            ))}
          </ul>
        </Pane>
        <Sheet hasText>
          <ReadingSample />
        </Sheet>
        <SidePanel title="笔记" context="第七条　演示市住房租赁条例">
          <MarkdownView text="**本案**：押金条没有写明期限。" />
        </SidePanel>
      </Panes>
    </main>
  )
}

/** A talk with the earlier ones on its left. */
export function TalkPageSample() {
  const [text, setText] = useState('')
  const begin = (
    <Button isSmall>
      <Plus />
      新建对话
    </Button>
  )
  return (
    <main className={styles.page}>
      <Panes>
        <Pane label="对话" kind="rail" width={240} head={begin}>
          <ul>
            <Entry text="对方说违约金太高要求调低，法院一般怎么处理？" place="10:42 · 2 问" isCurrent onSelect={noop} />
            <Entry text="判决书由公司前台签收，上诉期从哪天起算？" place="12-20" onSelect={noop} />
          </ul>
        </Pane>
        <Conversation
          footer={
            <Composer label="输入法律问题" value={text} onChange={setText} onSend={noop} placeholder="继续追问…" />
          }
        >
          <Question>对方说违约金太高要求调低，法院一般怎么处理？合同约定的是逾期付款按日万分之五。</Question>
          <Answer>
            <MarkdownView isLarge text={'**对方可以请求调低，但要自己先举证。**\n\n1. 谁来证明\n2. 和什么比'} />
          </Answer>
        </Conversation>
      </Panes>
    </main>
  )
}
