import { ArticlePathBreadcrumb } from '../../library/ArticlePathBreadcrumb'
import { HighlightMatch } from '../HighlightMatch'
import { DiffLegend, InlineDiff } from '../InlineDiff'
import { LoadingScreen } from '../LoadingScreen'
import { MarkdownView } from '../MarkdownView'
import { Panel, PanelHeading } from '../Panel'
import styles from './Gallery.module.css'

const ANSWER = `# 结论
逾期交货超过合同约定的宽限期后，买方**可以解除合同**，但应当先书面催告。

1. 核对合同对交货期的约定
2. 发出催告，给出<c blue>合理期限</c>
3. 期限届满仍未交货的，发出解除通知

> 催告可以用电子邮件，但要能证明对方已经收到。

| 步骤 | 材料 | 期限 |
| --- | --- | --- |
| 催告 | 催告函、送达凭证 | 届满前发出 |
| 解除 | 解除通知 | 催告期满后 |

- ~~口头通知~~ 不建议
- <u>保留原件</u>`

export function TextSamples() {
  return (
    <div className={styles.columns}>
      <Panel>
        <PanelHeading title="回答" />
        <MarkdownView text={ANSWER} />
      </Panel>
      <div className={styles.stack}>
        <Panel>
          <PanelHeading title="正在生成" />
          <MarkdownView isStreaming text={'根据约定，乙方应当在**三十日内交付'} />
        </Panel>
        <Panel>
          <PanelHeading title="改写">
            <DiffLegend />
          </PanelHeading>
          <InlineDiff
            before="甲方应当于合同签订后支付全部货款，逾期按日万分之五支付违约金。"
            after="甲方应当于合同签订后十日内支付货款的三成，逾期按日万分之三支付违约金。"
          />
        </Panel>
        <Panel className={styles.stack}>
          <ArticlePathBreadcrumb path={['第二章 集市的开设与管理', '第一节 开设条件']} />
          <p>
            <HighlightMatch text="开办者应当公示收费标准，不得收取未公示的费用。" query="收费标准" />
          </p>
        </Panel>
        <Panel>
          <LoadingScreen />
        </Panel>
      </div>
    </div>
  )
}
