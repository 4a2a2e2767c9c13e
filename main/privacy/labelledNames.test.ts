import { expect, test } from 'vitest'
import { findLabelledNames } from './labelledNames'

const LABELS = `出租方（甲方） 承租方(乙方) 男方 借款方 发包方 担保人 监护人 受害人 具状人 答辩人 审判长 书记员 法官助理 合伙人 委托单位 甲　方 共同借款人
  财产共有人 辩护人 公诉人 房东 实际施工人 紧急联系人 甲方代表 户名 持卡人 母亲 长子 次女 签名 代书人 班主任 主治医师 股东 报警人 被害人家属 姓名`

test('whoever is called by a label is found, whatever the label', () => {
  const missed = LABELS.split(/[ \n]+/).flatMap((label) =>
    ['王秀兰', '陈志远', '李甦']
      .filter((name) => !findLabelledNames(`${label}：${name}\n`).includes(name))
      .map((name) => label + name),
  )
  expect(missed).toEqual([])
})

const cases = [
  { why: 'several behind one label', text: '甲方：赵国强、孙玉梅', found: '赵国强 孙玉梅' },
  { why: 'with a blank between them', text: '甲方：赵国强 孙玉梅 乙方：周婷', found: '赵国强 孙玉梅 周婷' },
  { why: 'with notes', text: '甲  方：赵国强（夫）、孙玉梅（妻）', found: '赵国强 孙玉梅' },
  { why: 'in a sentence about him', text: '被告：张三，男，汉族，1980年生', found: '张三' },
  { why: 'columns that have closed up', text: '乙方：王秀兰身份证号码：', found: '王秀兰' },
  {
    why: 'names of rare characters, and words',
    text: '乙方：逯建华\n姓名：向东\n被告：黄河',
    found: '逯建华 向东 黄河',
  },
  {
    why: 'firms without a legal form',
    text: '委托方：晨光五金厂（普通合伙）\n经营者：青屿便利店',
    found: '晨光五金厂（普通合伙） 青屿便利店',
  },
  {
    why: 'the columns of a table',
    text: '序号,姓名,金额\n1,农彩霞,"36,500"\n合计,,61300\n日期\t对方户名\t支出\n1月2日\t逯建华\t5,000.00\n序号｜债权人｜金额\n1｜韦秀梅｜3万元',
    found: '农彩霞 逯建华 韦秀梅',
  },
  { why: 'a row of a table', text: '\t原告\t被告一\n姓名\t宿明月\t晏子恒\n性别\t女\t男', found: '宿明月 晏子恒' },
  {
    why: 'names of other languages, and of the rarest characters',
    text: '原告：扎西顿珠，男，藏族\n法定代表人：巴特尔。\n被告：陈𬭚，男',
    found: '扎西顿珠 巴特尔 陈𬭚',
  },
  { why: 'who signs', text: '仲裁员　　党晓峰\n书　记　员　　牛　犇', found: '党晓峰 牛犇' },
  { why: 'no name yet', text: '甲方：\n乙方：待定\n保证人：无\n申请人：同上\n代表：全体股东', found: '' },
  { why: 'duties', text: '甲方：负责施工\n乙方：提供场地', found: '' },
  { why: 'what is said at a hearing', text: '被告：没有。\n证人：都知道\n原告：安排过\n问：张经理在吗', found: '' },
  { why: 'other fields', text: '方式：现金\n颜色：白色\n车型：丰田\n金额：万元\n理由：时间紧', found: '' },
]
for (const { why, text, found } of cases) {
  test(`${text}: ${why}`, () => {
    expect(findLabelledNames(text).join(' ')).toBe(found)
  })
}
