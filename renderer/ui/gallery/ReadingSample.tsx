import { ArticlePathBreadcrumb } from '../../library/ArticlePathBreadcrumb'
import { ReadingColumn } from '../ReadingColumn'
import styles from './Gallery.module.css'

/** Invented for this page: no such regulation exists. */
const ARTICLES = [
  {
    number: '第十一条',
    text: '开办集市的，应当具备下列条件：\n（一）有与经营规模相适应的固定场所；\n（二）有符合要求的消防、排水和垃圾收集设施；\n（三）有2名以上专职管理人员；\n（四）市人民政府规定的其他条件。\n利用道路、广场临时开办集市的，还应当征得所在地街道办事处的同意，并在开市15日前向社会公告。',
  },
  {
    number: '第十一条之一',
    text: '集市开办者应当在显著位置公示收费项目、收费标准和投诉电话，不得收取未公示的费用。收费标准调整的，应当提前三十日告知入场经营者；经营者不同意调整的，可以解除入场协议，开办者应当退还剩余期限的费用。',
  },
  {
    number: '第十二条',
    text: '入场经营者应当对所售商品的质量负责，保存进货凭证不少于六个月。消费者因购买商品受到损害的，可以向经营者请求赔偿；集市开办者不能提供经营者真实姓名、名称和有效联系方式的，应当先行赔偿。',
  },
]

export function ReadingSample() {
  return (
    <ReadingColumn className={styles.reading}>
      {ARTICLES.map(({ number, text }) => (
        <article key={number} className={styles.article}>
          <ArticlePathBreadcrumb path={['演示市集市管理条例（演示文本）', '第二章 开办与管理']} />
          <h2>{number}</h2>
          <div>
            {text.split('\n').map((line) => (
              <p key={line}>{line}</p>
            ))}
          </div>
        </article>
      ))}
    </ReadingColumn>
  )
}
