import { expect, test, vi } from 'vitest'
import { discoverMaskTerms, discoverNames } from './partyDiscovery'

const cases = [
  {
    why: 'companies come before persons',
    text: '乙方：王海涛，甲方：北京鼎川机电有限公司',
    found: '北京鼎川机电有限公司 王海涛',
  },
  {
    why: 'rare characters',
    text: '原告：李䶮，男。被告：陈𬭚，女。😀杭州䶮腾贸易有限公司',
    found: '杭州䶮腾贸易有限公司 李䶮 陈𬭚',
  },
  {
    why: 'what a party has to do, and whoever is called 应, 须 or 向',
    text: '卖方应开票，买方应提货。逾期的，乙方须返工，承租人应退租，甲方经催告，被告应建国、第三人须海燕、证人向明阳',
    found: '应建国 须海燕 向明阳',
  },
  { why: 'a name ends at its legal form', text: '鼎川公司蓝天公司', found: '鼎川公司 蓝天公司' },
  { why: 'offices of lawyers', text: '鼎川律师事务所和蓝天会计师事务所', found: '鼎川律师事务所 蓝天会计师事务所' },
  { why: 'the whole legal form belongs to the name', text: '鼎川集团有限公司', found: '鼎川集团有限公司' },
  { why: 'a notice is no part of the name', text: '该公司已通知鼎川机电有限公司', found: '鼎川机电有限公司' },
  {
    why: 'the day and the verb before it are no part of the name',
    text: '上周五云岭公司来电。赵某（以下简称蓝天公司）。快递送到海川公司',
    found: '云岭公司 蓝天公司 海川公司',
  },
  {
    why: 'a client who writes of his employer',
    text: '上周五公司来电。（16号）快递送到公司前台。后来公司反悔。去年公司没发。上家公司也是。连续旷工三日，严重违反公司《员工手册》。我离开公司后联系公司。第二天公司说试用期内公司能辞退我，归还公司电脑，十月份公司换人。',
    found: '',
  },
  {
    why: 'the people of an employer',
    text: '公司人事孙倩说的。HR张敏找我谈话。行政吴静收的快递。人事制度由公司制定。销售后保存。财务报表、行政机关',
    found: '孙倩 张敏 吴静',
  },
  {
    why: 'a lawyer and a judge by their profession',
    text: '葛平律师到庭，陈静法官主持。双方律师、值班律师、主审法官、首席仲裁员',
    found: '葛平 陈静',
  },
  {
    why: 'both sides of a case that is called by them',
    text: '聂海峰诉汤雪梅买卖合同纠纷一案已经立案。他提起诉讼，要求解决合同纠纷',
    found: '聂海峰 汤雪梅',
  },
  { why: 'the month before a name', text: '上个月云岭公司也这样', found: '云岭公司' },
  { why: 'a brand that ends like a place', text: '原告云上公司', found: '云上公司' },
  { why: 'a brand that is a day', text: '向明天科技有限公司付款', found: '明天科技有限公司' },
  {
    why: 'an insurer, who is no party',
    text: '保险公司已赔付。平安财险称，车辆在中国平安财产保险股份有限公司绍兴中心支公司投保',
    found: '',
  },
  { why: 'an insurer who is one', text: '被告：中国平安财产保险股份有限公司', found: '中国平安财产保险股份有限公司' },
  { why: 'a statute', text: '中华人民共和国公司法', found: '' },
  {
    why: 'its representative right behind it, but no statute and no department',
    text: '乙方鼎川机电有限公司法定代表人张三，依照公司法，由公司内部决定',
    found: '鼎川机电有限公司 张三',
  },
  { why: 'the minutes before it', text: '2024年3月1日 10:30北京鼎川机电有限公司来函', found: '北京鼎川机电有限公司' },
  {
    why: 'a date and a role before it',
    text: '2024年3月1日原告（反诉被告）：鼎川机电有限公司',
    found: '鼎川机电有限公司',
  },
  {
    why: 'a place in brackets, but no number',
    text: '鼎川（北京）机电有限公司、（一）公司',
    found: '鼎川（北京）机电有限公司',
  },
  { why: 'a company as a pronoun', text: 'n本公司。就本公司。感谢贵公司', found: '' },
  {
    why: 'firms without a legal form',
    text: '材料由晨光五金厂供货，钱付给了晴天花艺店。附近超市和某服装厂都看到了',
    found: '晨光五金厂 晴天花艺店',
  },
  { why: 'an authority', text: '北京市海淀区市场监管有限公司', found: '' },
  { why: 'no person within a company', text: '甲方：王氏集团', found: '王氏集团' },
  { why: 'each role has its person', text: '原告张三，被告李四，申请人为李娜', found: '张三 李四 李娜' },
  {
    why: 'all whom lawyers call so, where one is a party',
    text: '被告张三打了李四，王五在场',
    found: '张三 王五 李四',
  },
  { why: 'the next role follows at once', text: '原告张三被告李四', found: '张三 李四' },
  {
    why: 'two role words in a row',
    text: '甲方联系人：李四，乙方法定代表人王五，被告负责人张三',
    found: '李四 王五 张三',
  },
  { why: 'numbered parties', text: '被告一：李四，被告2：远景公司', found: '远景公司 李四' },
  { why: 'in a table or in JSON', text: '| 原告 | 张三 | "被告":"李四"', found: '李四 张三' },
  { why: 'as print sets it', text: '被告：张　三', found: '张三' },
  {
    why: 'two characters that statutes are full of',
    text: '劳动者劳动报酬，当事人、金额、时间线，代表：全体股东',
    found: '',
  },
  { why: 'a list of roles', text: '甲方、乙方、丙方、丁方，承办人、经手人', found: '' },
  { why: 'a date for a party', text: '乙方于签约当日支付', found: '' },
  { why: 'the time of a duty', text: '甲方于到货后七日内付款，乙方于月底前开票。原告于海洋诉称', found: '于海洋' },
  { why: "a judgment's own pseudonym", text: '原告罗某租赁合同', found: '罗某' },
  { why: 'the same behind a colon', text: '被告：黄河', found: '黄河' },
  {
    why: 'behind a colon a name holds any character',
    text: '甲方：恒通智能数据（无锡）有限公司，恒通智能数据（无锡）有限公司称',
    found: '恒通智能数据（无锡）有限公司',
  },
  {
    why: 'trades that hold such a character',
    text: '与蓝海智能数据有限公司签约，数据公司',
    found: '蓝海智能数据有限公司',
  },
  { why: 'a company in a sentence behind a colon', text: '原告：王海涛持有鼎川公司股份', found: '鼎川公司 王海涛' },
  {
    why: 'dates, amounts and verbs before a name',
    text: '合同签订后远景公司付款，2021年7月远景公司、500万元远景公司、上诉人远景公司',
    found: '远景公司',
  },
  { why: 'the beginning of the next word', text: '被告人池勇，男。被告人池勇酒后', found: '池勇' },
  {
    why: 'alone behind a colon, any character is part of a name',
    text: '原告：李和平，姓名：向东',
    found: '李和平 向东',
  },
  { why: 'a town belongs to the name', text: '北京远景公司与远景公司', found: '北京远景公司 远景公司' },
  { why: 'the words of forms', text: '户名：恒通数据有限公司，名称、单位', found: '恒通数据有限公司' },
  {
    why: 'behind a party that has a letter or a number',
    text: '被告A：高峰，被告②李四，被告十一：文静，第三人甲：张三',
    found: '张三 高峰 李四 文静',
  },
  { why: 'any company', text: '协助目标公司，还有个公司', found: '' },
  { why: 'half a role word before it', text: '上诉人远景公司', found: '远景公司' },
  { why: 'a written-out line break before it', text: '合同\\n远景公司', found: '远景公司' },
  {
    why: 'the name of any company is no short form',
    text: '鼎川网络科技公司与网络科技公司',
    found: '鼎川网络科技公司 网络科技公司',
  },
  { why: 'the longer role word', text: '被告人张三。被告（反诉原告）李四', found: '张三 李四' },
  { why: 'the next word begins within the run', text: '原告陈平主张自己，被告张三支付货款', found: '陈平 张三' },
  { why: 'no known word follows', text: '被告王海涛拒不还款', found: '王海涛' },
  { why: 'three and four characters', text: '原告张三丰，被告司马相如说', found: '张三丰 司马相如' },
  { why: 'a role without a name', text: '被告陈述称，当事人申请', found: '' },
  {
    why: 'names with a dot, but no labels of forms',
    text: '申请人：阿依古丽·买买提，女。法定代表人热合曼·艾合买提，原告·姓名，一窗受理·一次办好',
    found: '阿依古丽·买买提 热合曼·艾合买提',
  },
  {
    why: 'a surname of two characters tells a name wherever it stands',
    text: '欧阳晓明在电话里认账，与司马兰说，欧阳某某称，长孙可以代位继承，可以上官网查询',
    found: '欧阳晓明 司马兰',
  },
  { why: 'a child of the parties', text: '婚生女孙一诺由原告抚养，婚生子女由原告抚养', found: '孙一诺' },
  { why: 'before an honorific', text: '由王海先生出席，欧阳明华女士与张三先生', found: '王海 欧阳明华 张三' },
  {
    why: 'before the telephone in brackets',
    text: '由收货人李建国（电话0571-88253417）签收，拨打热线（电话12368）',
    found: '李建国',
  },
  {
    why: 'relatives and colleagues',
    text: '其丈夫费长庚，同事柏文静说，由会计沈若兰签字。妻子怀孕后，女儿成绩好，儿子高中毕业，之子女随',
    found: '费长庚 柏文静 沈若兰',
  },
  { why: 'a title before the name', text: '联系人：经理狄雅婷', found: '狄雅婷' },
  {
    why: 'before the post in brackets',
    text: '贺兰英（青屿公司法定代表人）称钱已还，宋小宝（原告之子）在场，农家（职工）书屋',
    found: '青屿公司 宋小宝 贺兰英',
  },
  {
    why: 'the next word begins behind a surname of two characters',
    text: '出租人慕容雪，慕容雪保证对房屋有处分权',
    found: '慕容雪',
  },
  {
    why: 'the cause of action behind the name',
    text: '原告张三与被告李四民间借贷纠纷一案，被告方明确表示不同意',
    found: '张三 李四',
  },
  {
    why: 'everyday words behind a role',
    text: '致原告左腿骨折、原告车辆受损，原告曾多次协商，被告全家搬走、尚欠货款，原告常年在外',
    found: '',
  },
  {
    why: 'whoever writes in a chat',
    text: '孙丽华 2026/12/21 9:12:05\n你好\n小李子 9:13\n在\n小李子 9:14\n好，他叫聂彪，今借到马志强5万\n开庭 2026/12/21 9:30\n发送时间 9:30\n发送时间 9:31',
    found: '孙丽华 聂彪 马志强',
  },
  {
    why: 'people whose names look like fields do speak',
    text: '费建国：在吗\n老况：在\n肥仔聪：来了\n费建国：好\n老况：行\n肥仔聪：行',
    found: '费建国',
  },
  {
    why: 'no field of a court form speaks, though each party has the same',
    text: `${'住所地：\n经常居住地：\n其他证件及号码：\n'.repeat(3)}送达地址：\n电子送达号码或者邮箱：\n诉讼费负担：`,
    found: '',
  },
  {
    why: 'people whose names begin alike',
    text: '昨天张伟和张伟明都在场，张伟明说他没签字',
    found: '张伟 张伟明',
  },
  {
    why: 'the whole name of a company that has a word of the sentence in it',
    text: '海口鲜又多果品有限公司付款',
    found: '海口鲜又多果品有限公司',
  },
  {
    why: 'lists behind a role',
    text: '股东张三、李四、金额',
    found: '张三 李四',
  },
  {
    why: 'who has a name like no word',
    text: '胡斌汇报了货款，董子涵在场，交到苏州',
    found: '胡斌 董子涵',
  },
  {
    why: 'the sentence before a company, and characters that others end at',
    text: '合同是跟江苏盛达建筑有限公司签的，在厦门市设立厦门鑫嘉禾贸易有限公司，起诉北京同仁堂医药集团股份有限公司',
    found: '江苏盛达建筑有限公司 厦门鑫嘉禾贸易有限公司 北京同仁堂医药集团股份有限公司',
  },
  {
    why: 'what somebody does to a firm, and what is done with one',
    text: '韩雪检测品尚农业发展有限公司的样品。蒋文博咨询优品（珠海）劳务有限公司。该车所有人为东方（哈尔滨）化工有限公司',
    found: '品尚农业发展有限公司 优品（珠海）劳务有限公司 东方（哈尔滨）化工有限公司 韩雪 蒋文博',
  },
  {
    why: 'a firm that is called like somebody has no brand behind the verb',
    text: '金盾检测技术有限公司来函，呼和浩特市塞沃饲料有限公司付款，苏州华星会计师事务所有限公司说不行',
    found: '金盾检测技术有限公司 呼和浩特市塞沃饲料有限公司 苏州华星会计师事务所有限公司',
  },
  {
    why: 'a firm in a draft, and goods that have a price',
    text: '甲方：XX科技有限公司。南通家纺价格又涨了',
    found: '',
  },
  {
    why: 'before the role in brackets, also whose name is a word',
    text: '陈平（以下简称“乙方”），高峰（身份证号略），双方（以下简称各方），项目（以下简称本项目）',
    found: '陈平 高峰',
  },
]

for (const { why, text, found } of cases) {
  test(`${text}: ${why}`, () => {
    expect(
      discoverMaskTerms(text)
        .map(({ value }) => value)
        .join(' '),
    ).toBe(found)
  })
}

test('no guess takes a word from a name that the user has told', () => {
  const told = ['努尔兰·哈力克', '李明'].map((value) => ({ value, kind: 'person' as const }))
  const found = discoverMaskTerms('被告努尔兰·哈力克、李四未到庭，李明明天来，李明华出借五万元', undefined, told)
  expect(found.map(({ value }) => value)).toEqual(['李明华', '李四'])
})

test('a company that is statute vocabulary is dropped, and no person is read out of it', () => {
  expect(discoverMaskTerms('甲方：王氏集团', (term) => term === '王氏集团')).toEqual([])
})

test('a long file of a case has many names, and the library is asked once for each', () => {
  const given = [...'伟芳娜敏静丽强磊军']
  const names = [...'王李赵陈刘'].flatMap((surname) =>
    given.flatMap((first) => given.map((second) => `${surname}${first}${second}`)),
  )
  const isStatuteVocabulary = vi.fn(() => false)
  const terms = discoverMaskTerms([...names, ...names].map((name) => `原告${name}，`).join(''), isStatuteVocabulary)
  expect(terms).toEqual(names.map((value) => ({ value, kind: 'person' })))
  expect(isStatuteVocabulary).toHaveBeenCalledTimes(names.length)
})

test('no part of a record’s number is a name', () => {
  const ids = Array.from({ length: 200 }, () => crypto.randomUUID())
  const text = ids.map((id) => `{"id":"${id}","field":"送达地址","value":"已填写"}`).join('\n')
  const { terms, called, unsure } = discoverNames(text)
  expect([...terms, ...called, ...unsure]).toEqual([])
})
