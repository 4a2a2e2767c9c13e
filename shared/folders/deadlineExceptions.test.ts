// In which cases another period holds, and by what the program knows them.

import { expect, test } from 'vitest'
import { EXCEPTIONAL_RULES } from './deadlineExceptions'
import { computeDeadlines } from './deadlines'
import type { DeadlineAnchor } from './deadlineTypes'
import { DEADLINE_EXCEPTIONS } from './exceptionalPeriods'

/**
 * The date is left out because the loop below gives one and the same day to each case. `due` holds
 * whole lines of due day and rule label, in the order computeDeadlines returns them, and an empty
 * list says that no period runs. `basis` is what the key date itself tells, `matter` what the case
 * around it tells. findException weighs the two differently, so a text moved from one to the other
 * may change the outcome.
 */
type Case = Omit<DeadlineAnchor, 'date'> & { why: string; due: string[] }

/**
 * The general answer for a judgment: fifteen days, counted from the day after 2027-03-01, end on
 * 2027-03-16. Alone it says that the general rule holds; spread beside other lines it says that it
 * may hold as well. Its place in a list follows the day, so it stands after a criminal appeal of
 * 2027-03-11 and before the 2027-04-15 that comes of service by notice. The label has to match
 * that of `civil-appeal-judgment` to the letter.
 */
const civil = ['2027-03-16 民事一审判决上诉期']
/**
 * A `kind` settles a row before any text is read: `civil-appeal-judgment-abroad` gives thirty
 * days, 2027-03-31, with no 2027-03-16 beside it. Near misses matter as much as hits: 小额贷款 or
 * 遗赠扶养协议 share words with an exception and must not set it off. Freeze rows count the first day,
 * so a year from 2027-03-01 ends on 2028-02-29 and the renewal is due seven days before,
 * 2028-02-22. Six months end on 2027-08-31, which gives 2027-08-24, and an end on 2028-02-24 gives
 * 2028-02-17.
 */
const cases: Case[] = [
  { type: 'judgment_served', due: civil, why: 'nothing tells of another kind' },
  {
    type: 'judgment_served',
    matter: '某案；（2026）渝0105刑初88号',
    due: ['2027-03-11 刑事一审判决上诉期'],
    why: 'its number',
  },
  ...['某案；（2026）渝0105刑初88号；（2026）渝0105民初9号', '王某诉李某身体权纠纷；（2026）渝0105刑初88号'].map(
    (matter) => ({
      type: 'judgment_served',
      matter,
      due: ['2027-03-11 刑事一审判决上诉期', ...civil],
      why: 'two kinds of case leave it open',
    }),
  ),
  ...[
    { matter: '李某诈骗案' },
    { matter: '李某涉嫌非法经营案' },
    { matter: '李某走私案（一审辩护）' },
    { matter: '陈某案；故意伤害罪', basis: '送达回证' },
    { basis: '当庭领取判决书，危险驾驶，拘役两个月' },
  ].map((told) => ({
    type: 'judgment_served',
    ...told,
    due: ['2027-03-11 刑事一审判决上诉期'],
    why: 'the offence or the sentence tells a criminal case',
  })),
  {
    type: 'judgment_served',
    matter: '王某诉李某诈骗赔偿案',
    due: civil,
    why: 'one sues for damages',
  },
  ...[
    { basis: '民事判决书，被告另案涉嫌刑事犯罪' },
    { basis: '判决书，被告因诈骗罪在押', matter: '（2026）渝0105民初9号' },
  ].map((told) => ({
    type: 'judgment_served',
    ...told,
    due: ['2027-03-11 刑事一审判决上诉期', ...civil],
    why: 'two kinds of case are told',
  })),
  {
    type: 'judgment_served',
    basis: '人身损害民事判决书，被害人李某签收',
    due: ['2027-03-06 被害人请求抗诉期限', '2027-03-11 刑事一审判决上诉期', ...civil],
    why: 'a civil judgment keeps its period, whoever was hurt',
  },
  {
    type: 'judgment_effective',
    basis: '人身损害民事判决生效，被害人李某',
    due: ['2027-09-01 申请再审期限'],
    why: 'a civil judgment keeps its period, whoever was hurt',
  },
  {
    type: 'judgment_served',
    matter: '（2026）渝0105刑初88号',
    basis: '民事判决书',
    due: civil,
    why: 'its own words count',
  },
  { type: 'judgment_served', basis: '一审判决书，准备二审', due: civil, why: 'a judgment that can be appealed' },
  {
    type: 'judgment_served',
    basis: '（2026）渝01民终9号判决书',
    due: ['2027-09-01 申请再审期限'],
    why: 'a final judgment',
  },
  ...['二审民事判决书，驳回上诉，维持一审判决', '（2026）渝01民终9号判决书，撤销（2025）渝0105民初88号民事判决'].map(
    (basis) => ({
      type: 'judgment_served',
      basis,
      due: ['2027-09-01 申请再审期限'],
      why: 'it names the judgment that was appealed',
    }),
  ),
  ...['（2026）渝01刑终88号刑事裁定书，驳回上诉，维持原判', '（2026）渝01行终8号行政裁定书，维持一审裁定'].map(
    (basis) => ({ type: 'ruling_served', basis, due: [], why: 'the second instance has ruled' }),
  ),
  {
    type: 'ruling_served',
    basis: '（2026）渝0105执异12号裁定书，执行依据是（2025）渝01民终9号判决',
    due: ['2027-03-11 执行异议裁定复议期限'],
    why: 'what is enforced is final, the ruling on it is not',
  },
  { type: 'judgment_served', matter: '某小额贷款公司诉张三', due: civil, why: 'a small lender is no small claim' },
  {
    type: 'judgment_served',
    kind: 'civil-appeal-judgment-abroad',
    due: ['2027-03-31 民事上诉期（在国内没有住所）'],
    why: 'the lawyer says so',
  },
  {
    type: 'ruling_served',
    basis: '民事裁定书（财产保全）',
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2028-02-22 续行冻结银行存款期限'],
    why: 'a freezing order',
  },
  ...[
    '冻结期限一年，自2027年2月25日起至2028年2月24日止',
    '财产保全裁定，冻结至2028-02-24',
    '冻结存款，2028年2月24日到期',
    '保全裁定，冻结期限一年，自2027年2月25日起',
    '保全裁定，账户2027年2月25日已冻结',
    '保全裁定，账户2月25日已冻结',
    '冻结至2028年2月24日，2027年3月10日前补交担保',
  ].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2028-02-17 续行冻结银行存款期限'],
    why: `the ruling names an earlier end: ${basis}`,
  })),
  {
    type: 'ruling_served',
    basis: '财产保全裁定，冻结期限六个月，三日内补交担保',
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2027-08-24 续行冻结银行存款期限'],
    why: 'the court may freeze for less than a year',
  },
  ...['财产保全裁定，冻结股权至2030年2月24日', '查封房产三年，自2027年2月25日起至2030年2月24日止'].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2028-02-22 续行冻结银行存款期限'],
    why: 'the earlier day counts',
  })),
  ...[
    '民事裁定书：解除对被申请人名下不动产的查封',
    '裁定如下：解除对鼎川公司银行存款100万元的冻结',
    '原告撤诉，账户已解封，收到裁定',
    '解除诉前财产保全的裁定',
    '裁定驳回财产保全申请',
    '裁定先予执行抚养费',
  ].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-06 保全、先予执行裁定复议期限'],
    why: 'no freeze is left that one could renew',
  })),
  ...[
    '裁定驳回解除保全的申请',
    '保全裁定，冻结账户；准备提供担保申请解除冻结',
    '裁定解除对甲车的扣押，查封乙房',
    '保全裁定书，案由解除合同纠纷',
  ].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2028-02-22 续行冻结银行存款期限'],
    why: 'something is still frozen',
  })),
  {
    type: 'ruling_served',
    basis: '诉前保全裁定',
    due: [
      '2027-03-06 保全、先予执行裁定复议期限',
      '2027-03-31 诉前保全后起诉、申请仲裁期限',
      '2028-02-22 续行冻结银行存款期限',
    ],
    why: 'who has it must sue',
  },
  {
    type: 'judgment_served',
    basis: '刑事附带民事判决书',
    due: ['2027-03-06 被害人请求抗诉期限', '2027-03-11 刑事一审判决上诉期'],
    why: 'the victim has five days',
  },
  {
    type: 'ruling_served',
    basis: '不予受理裁定',
    due: ['2027-03-11 民事一审裁定上诉期'],
    why: 'one that can be appealed',
  },
  { type: 'ruling_served', basis: '终结本次执行裁定', due: [], why: 'one that cannot' },
  {
    type: 'admin_act_known',
    basis: '行政复议决定书（维持）送达回证',
    due: ['2027-03-16 复议后行政诉讼起诉期限'],
    why: 'after reconsideration',
  },
  {
    type: 'admin_act_known',
    basis: '驳回行政复议申请决定书',
    due: ['2027-03-16 复议后行政诉讼起诉期限'],
    why: 'the papers after a reconsideration have several names',
  },
  {
    type: 'admin_act_known',
    basis: '收到处罚决定书，怕复议维持',
    due: ['2027-03-16 复议后行政诉讼起诉期限', '2027-04-30 行政复议申请期限', '2027-09-01 行政诉讼起诉期限'],
    why: 'a plan takes no period away',
  },
  {
    type: 'admin_act_known',
    basis: '责令限期拆除决定书',
    due: ['2027-03-16 责令限期拆除决定起诉期限', '2027-04-30 行政复议申请期限'],
    why: 'a demolition order can still be reconsidered',
  },
  {
    type: 'admin_act_known',
    basis: '商标驳回复审决定书',
    due: ['2027-03-31 商标评审决定、裁定起诉期限'],
    why: 'a review decision',
  },
  { type: 'admin_act_known', basis: '商标驳回通知书', due: ['2027-03-16 商标复审申请期限'], why: 'a first decision' },
  {
    type: 'admin_act_known',
    basis: '侵犯商标权行政处罚决定书',
    due: ['2027-03-16 罚款缴纳期限', '2027-04-30 行政复议申请期限', '2027-09-01 行政诉讼起诉期限'],
    why: 'a fine for a trademark is a fine',
  },
  ...['行政处罚（听证）告知书，拟罚款20万元', '拟作出处罚决定的事先告知书'].map((basis) => ({
    type: 'admin_act_known',
    basis,
    due: ['2027-03-08 要求听证期限'],
    why: 'nothing is to be paid or contested yet, and the hearing must be asked for at once',
  })),
  ...['行政处罚决定书，事先告知书没有送达', '销售假冒注册商标的商品，罚款5万元'].map((basis) => ({
    type: 'admin_act_known',
    basis,
    due: ['2027-03-16 罚款缴纳期限', '2027-04-30 行政复议申请期限', '2027-09-01 行政诉讼起诉期限'],
    why: 'the fine has been imposed',
  })),
  ...['道路交通事故认定书，主要责任', '交警认定我方全责，认定书已签收'].map((basis) => ({
    type: 'admin_act_known',
    basis,
    due: ['2027-03-04 交通事故认定复核申请期限'],
    why: 'no court hears a suit against it',
  })),
  {
    type: 'admin_act_known',
    basis: '检察院不起诉决定书，被害人不服',
    due: ['2027-03-08 不服不起诉决定的申诉期限'],
    why: 'no authority reviews a prosecutor',
  },
  ...['ruling_served', 'admin_act_known'].map((type) => ({
    type,
    basis: '法院罚款决定书，罚公司5万元',
    due: ['2027-03-04 罚款、拘留决定复议期限'],
    why: 'the next higher court hears it at once',
  })),
  {
    type: 'judgment_served',
    basis: '中国国际经济贸易仲裁委员会裁决书，本裁决为终局裁决',
    due: ['2027-06-01 申请撤销仲裁裁决期限'],
    why: 'no dispute about work is decided there',
  },
  ...[
    { basis: '北京仲裁委员会（2026）京仲裁字第2345号裁决书，本裁决为终局裁决' },
    { basis: '深圳国际仲裁院裁决书' },
    { basis: '裁决书已收到', matter: '鼎川诉泓泰；（2026）沪仲案字第12号' },
  ].map((told) => ({
    type: 'judgment_served',
    ...told,
    due: ['2027-06-01 申请撤销仲裁裁决期限'],
    why: 'the commission or its number tells a dispute of trade',
  })),
  ...[{ basis: '杭州市余杭区劳动人事争议仲裁院裁决书' }, { basis: '裁决书送达', matter: '王某诉鼎川劳动合同纠纷' }].map(
    (told) => ({
      type: 'judgment_served',
      ...told,
      due: ['2027-03-16 劳动仲裁裁决后起诉期限'],
      why: 'a dispute about work',
    }),
  ),
  ...[
    { basis: '玄武区仲裁委员会裁决书' },
    { basis: '收到仲裁委员会裁决书', matter: '王某诉鼎川' },
    { basis: '仲裁裁决书送达', matter: '鼎川诉泓泰买卖合同纠纷' },
  ].map((told) => ({
    type: 'judgment_served',
    ...told,
    due: ['2027-03-16 劳动仲裁裁决后起诉期限', '2027-06-01 申请撤销仲裁裁决期限'],
    why: 'it may be of either kind',
  })),
  {
    type: 'judgment_served',
    basis: '仲裁裁决书',
    matter: '李某与村委会土地承包经营权合同纠纷',
    due: ['2027-03-31 土地承包仲裁裁决后起诉期限'],
    why: 'farm land has commissions of its own',
  },
  {
    type: 'judgment_served',
    basis: '民事判决书',
    matter: '鼎川诉泓泰买卖合同纠纷（北京仲裁委员会裁决后）',
    due: civil,
    why: 'a court has judged',
  },
  {
    type: 'complaint_served',
    basis: '北京仲裁委员会答辩通知、仲裁申请书副本',
    due: ['2027-03-11 商事仲裁答辩期限（以仲裁通知为准）'],
    why: 'the rules of the commission tell how long it is',
  },
  ...['（2026）苏0102民特12号民事判决书', '除权判决'].map((basis) => ({
    type: 'judgment_served',
    basis,
    due: [],
    why: 'one instance decides for good',
  })),
  {
    type: 'judgment_served',
    basis: '民事判决书，本判决为终审判决',
    due: ['2027-09-01 申请再审期限'],
    why: 'it calls itself final',
  },
  {
    type: 'ruling_served',
    basis: '（2026）苏0102执异40号执行裁定书，追加股东李某为被执行人',
    due: ['2027-03-11 执行异议裁定复议期限', '2027-03-16 执行异议之诉起诉期限（追加被执行人）'],
    why: 'some added debtors must sue',
  },
  ...['准许实现担保物权的民事裁定书', '确认调解协议有效的裁定'].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-16 特别程序裁定异议期限'],
    why: 'the court that made it hears objections',
  })),
  { type: 'ruling_served', basis: '执行裁定书，拍卖被执行人名下房产', due: [], why: 'no appeal in the enforcement' },
  {
    type: 'admin_act_known',
    basis: '税务行政处罚决定书，未按规定申报纳税，罚款2万元',
    due: ['2027-03-16 罚款缴纳期限', '2027-04-30 行政复议申请期限', '2027-09-01 行政诉讼起诉期限'],
    why: 'only the tax itself must be reconsidered first',
  },
  { type: 'admin_act_known', basis: '税务处理决定书', due: ['2027-04-30 行政复议申请期限'], why: 'the tax itself' },
  {
    type: 'admin_act_known',
    basis: '交警当场处罚决定书',
    due: ['2027-03-16 罚款缴纳期限', '2027-04-30 行政复议申请期限'],
    why: 'it is to be paid all the same',
  },
  {
    type: 'admin_act_known',
    basis: '不予行政赔偿决定书',
    due: ['2027-03-31 刑事赔偿复议申请期限', '2027-06-01 行政赔偿起诉期限'],
    why: 'who asks the state for damages has less time',
  },
  {
    type: 'admin_act_known',
    basis: '劳动能力鉴定结论书，九级伤残',
    due: ['2027-03-16 劳动能力再次鉴定申请期限'],
    why: 'no authority reviews a medical opinion',
  },
  {
    type: 'labor_right_known',
    basis: '劳动能力鉴定结论九级',
    due: ['2027-03-16 劳动能力再次鉴定申请期限', '2028-03-01 劳动争议仲裁时效'],
    why: 'a claim for benefits runs beside it',
  },
  {
    type: 'claim_known',
    basis: '知道被指定为受遗赠人',
    due: ['2027-04-30 接受遗赠的期限', '2030-03-01 普通诉讼时效'],
    why: 'who is silent has refused',
  },
  {
    type: 'claim_known',
    basis: '收到公司失权通知',
    due: ['2027-03-31 对失权、除名的起诉期限'],
    why: 'a month, not years',
  },
  ...['丧失权利', '要求删除名誉侵权的帖子', '遗赠扶养协议违约'].map((basis) => ({
    type: 'claim_known',
    basis,
    due: ['2030-03-01 普通诉讼时效'],
    why: 'it only sounds like a case with less time',
  })),
  {
    type: 'claim_known',
    basis: '两船碰撞，船舶碰撞损害',
    due: ['2029-03-01 船舶碰撞、海难救助、船舶租用时效'],
    why: 'a year less than ashore',
  },
  {
    type: 'admin_act_known',
    basis: '派出所给的不予立案通知书',
    due: ['2027-03-08 不予立案复议申请期限'],
    why: 'the police decide as prosecutors do',
  },
  {
    type: 'admin_act_known',
    basis: '海关行政处罚告知单',
    due: ['2027-03-08 要求听证期限'],
    why: 'the customs have a word of their own',
  },
  {
    type: 'complaint_served',
    basis: '行政复议答复通知书',
    due: ['2027-03-15 行政复议答复、举证期限'],
    why: 'an authority has ten working days',
  },
  {
    type: 'ruling_served',
    basis: '裁定撤销劳动仲裁裁决',
    due: ['2027-03-16 劳动仲裁裁决被撤销后起诉期限'],
    why: 'the dispute begins anew before the court',
  },
  {
    type: 'ruling_served',
    basis: '法院把账户封了，裁定书寄到',
    due: ['2027-03-06 保全、先予执行裁定复议期限', '2028-02-22 续行冻结银行存款期限'],
    why: 'people say it shortly',
  },
  {
    type: 'claim_known',
    basis: '被胁迫签的合同',
    due: ['2028-03-01 撤销权期限', '2030-03-01 普通诉讼时效'],
    why: 'he may rescind it for a year',
  },
  {
    type: 'admin_act_known',
    basis: '知识产权局处理决定，认定侵犯专利权',
    due: ['2027-03-16 专利侵权处理决定起诉期限', '2027-04-30 行政复议申请期限'],
    why: 'three months are for decisions on the patent itself',
  },
  {
    type: 'claim_known',
    matter: '王某诉平安财产保险公司',
    due: ['2029-03-01 保险金请求权诉讼时效', '2030-03-01 普通诉讼时效'],
    why: 'an insurer may be sued for other claims too',
  },
  {
    type: 'claim_known',
    basis: '商业承兑汇票拒付证明',
    due: ['2027-03-04 书面通知前手拒付事由', '2027-09-01 对前手的票据追索权期限'],
    why: 'recourse on a bill',
  },
  {
    type: 'claim_known',
    basis: '临时股东会决议',
    due: ['2027-04-30 撤销公司决议期限', '2027-05-30 异议股东请求收购股权的起诉期限'],
    why: 'three years would lose the right',
  },
  {
    type: 'claim_known',
    basis: '第一次债权人会议决议损害我方',
    due: ['2027-03-16 撤销债权人会议决议期限'],
    why: 'creditors have a quarter of the time that shareholders have',
  },
  {
    type: 'claim_known',
    basis: '管理人对我方债权不予确认',
    due: ['2027-03-16 破产债权确认诉讼起诉期限', '2030-03-01 普通诉讼时效'],
    why: 'who is left out of the list of claims must sue soon',
  },
  {
    type: 'complaint_served',
    basis: '上诉状副本',
    due: ['2027-03-16 二审答辩期限'],
    why: 'the second instance hears no objection to jurisdiction',
  },
  {
    type: 'judgment_served',
    basis: '被告人保财险公司签收',
    due: civil,
    why: 'an insurer whose name begins with 人 is no 被告人',
  },
  ...[
    '2027年3月1日收到判决书，客户说要上诉打二审',
    '判决书EMS签收，二审委托手续待签',
    '重审判决书，原二审裁定发回重审',
    '判决书送达我方，被告二下落不明要公告送达',
    '判决书送达，之前的调解书客户没签',
    '民事判决书，小额诉讼程序转普通程序',
    '民事判决书，法院说不适用小额诉讼程序',
    '一审民事判决书，不服劳动仲裁裁决起诉的案子',
  ].map((basis) => ({ type: 'judgment_served', basis, due: civil, why: 'it speaks of another paper or a plan' })),
  ...[
    '判决书2027年3月1日收到，律师说二审改判希望不大',
    '拿到判决了，怕上诉后二审维持原判',
    '收到判决书，驳回上诉，维持原判',
  ].map((basis) => ({
    type: 'judgment_served',
    basis,
    due: [...civil, '2027-09-01 申请再审期限'],
    why: 'it tells what the second instance has done, or may do',
  })),
  ...[{ basis: '收到刑事判决书，怕二审维持原判' }, { basis: '收到判决书，怕二审维持原判', matter: '李某诈骗案' }].map(
    (told) => ({
      type: 'judgment_served',
      ...told,
      due: ['2027-03-11 刑事一审判决上诉期'],
      why: 'what is sure goes first',
    }),
  ),
  ...['驳回起诉裁定，准备二审', '驳回起诉的裁定，同时解除财产保全', '裁定不予受理；案外人另行起诉'].map((basis) => ({
    type: 'ruling_served',
    basis,
    due: ['2027-03-11 民事一审裁定上诉期'],
    why: 'the suit has ended, and that can be appealed',
  })),
  ...['案外人异议被驳回，房屋继续查封', '裁定驳回案外人的异议，冻结不解除', '案外人异议成立，解除查封'].map(
    (basis) => ({
      type: 'ruling_served',
      basis,
      due: ['2027-03-16 执行异议之诉起诉期限'],
      why: 'who objects to a seizure has to sue',
    }),
  ),
  {
    type: 'ruling_served',
    basis: '驳回管辖权异议的裁定，账户还冻结着',
    due: ['2027-03-11 民事一审裁定上诉期'],
    why: 'a ruling on the jurisdiction can be appealed',
  },
  {
    type: 'complaint_served',
    basis: '起诉状副本，客户说输了就上诉',
    due: ['2027-03-16 答辩期限', '2027-03-16 管辖权异议期限'],
    why: 'nobody has appealed yet',
  },
  {
    type: 'judgment_served',
    basis: '二审民事判决书，改判',
    due: ['2027-09-01 申请再审期限'],
    why: 'the second instance has decided',
  },
  {
    type: 'complaint_served',
    basis: '起诉状副本，原告不服劳动仲裁裁决',
    due: ['2027-03-16 答辩期限', '2027-03-16 管辖权异议期限'],
    why: 'after the award comes a suit',
  },
  {
    type: 'complaint_served',
    basis: '收到法院传票，员工不服仲裁裁决',
    due: ['2027-03-11 劳动仲裁答辩期限', '2027-03-16 答辩期限', '2027-03-16 管辖权异议期限'],
    why: 'a court hears objections to its jurisdiction, whatever came before',
  },
  {
    type: 'judgment_served',
    basis: '判决书已签收，李四那边公告送达',
    due: [...civil, '2027-04-15 公告送达后的上诉期'],
    why: 'who has received it has no thirty days more',
  },
  {
    type: 'admin_act_known',
    basis: '征收补偿决定，写明可以向复议机关申请复议',
    due: ['2027-04-30 行政复议申请期限', '2027-09-01 行政诉讼起诉期限'],
    why: 'nothing has been reconsidered',
  },
  { type: 'judgment_served', matter: '震旦办公诉鼎川科技', due: civil, why: 'a company sues, not the state' },
  { type: 'claim_known', matter: '上海上汽诉林某', due: ['2030-03-01 普通诉讼时效'], why: 'nothing went by sea' },
  {
    type: 'claim_known',
    basis: '借款到期，有保证人',
    due: ['2027-09-01 保证期间', '2030-03-01 普通诉讼时效'],
    why: 'a guarantee lapses beside the claim',
  },
]

// Taking `why` and `due` out leaves just the fields of a key date in `keyDate`, so neither the
// reason nor the expected answer reaches the computation. Each row becomes a test of its own: a
// sign changed in the table of exceptions then shows every wording it disturbs, not the first
// alone.
for (const { why, due, ...keyDate } of cases) {
  // The title takes the first of these texts that isn't empty. The first row has nothing but its
  // type and reads `judgment_served: nothing tells of another kind`. A row with both a basis and a
  // matter shows the basis alone, so look at the row itself when such a test fails: the matter may
  // have decided.
  test(`${keyDate.basis || keyDate.matter || keyDate.kind || keyDate.type}: ${why}`, () => {
    // Each key date is computed in a list of its own, so no other event can add to its deadlines
    // or take any away. The day is fixed because the dates written in the freeze rows are set
    // against it: 2028-02-24 comes before the end of a year from here, 2028-02-29, and 2030-02-24
    // after it. Another day would need new expectations, and could turn a row that tests the
    // earlier end into one that no longer does.
    const deadlines = computeDeadlines([{ ...keyDate, date: '2027-03-01' }])
    // toEqual wants the same lines in the same order, so a surplus period fails just as a missing
    // one does, and the rows with an empty `due` prove that nothing is offered. Lines go by due
    // day; on one day the order is settled too, as with 答辩期限 before 管辖权异议期限, both on 2027-03-16.
    // Some expected days fall on a weekend, such as Saturday 2027-03-06, so a change in how due
    // days are moved would show here.
    expect(deadlines.map((deadline) => `${deadline.due} ${deadline.ruleLabel}`)).toEqual(due)
  })
}

// A protection order is entered like other rulings, by the day it was served, yet its period runs
// from the day it was made. The due day alone wouldn't tell the reader so, which is why the
// explanation and the notes are both checked.
test('a period says from which day it runs, and what to mind', () => {
  // Only the first deadline is looked at. Should none come back, `deadline` is undefined and the
  // two checks with `?.` fail, so a basis that is no longer recognized can't pass unnoticed.
  const [deadline] = computeDeadlines([{ type: 'ruling_served', basis: '人身安全保护令', date: '2027-03-01' }])
  // An exception's own anchorLabel replaces the general one because EXCEPTIONAL_RULES spreads the
  // period after it. In the other order a rule for rulings would carry 裁定书送达之日, the label of the
  // general rule, and name the wrong day.
  expect(deadline?.explain[0]).toContain('裁定作出之日')
  // The warning has to be the first note, ahead of any others. It is matched in part, so the rest
  // of its wording stays free.
  expect(deadline?.notes[0]).toContain('不从收到之日起算')
  // This covers the whole table, not the protection order alone. An exception without an
  // anchorLabel borrows that of the first general rule with the same anchor; where neither has
  // one, the label becomes an empty string without any error. Comparing the filtered list with an
  // empty one makes a failure print the rules concerned.
  expect(EXCEPTIONAL_RULES.filter(({ anchorLabel }) => anchorLabel === '')).toEqual([])
})

// A renewal is counted backwards from the end of the freeze, so a due day on a weekend must not
// move on: a later day would leave fewer than the seven days that have to remain.
test('a freeze is to be renewed seven days before it ends, on whatever day of the week', () => {
  // The gap in the pattern skips the review of the preservation ruling, which is due on 2027-03-06
  // and so comes first. The end named in the basis lies within a year of the key date, so that
  // this end decides and not the year.
  const [, renewal] = computeDeadlines([{ type: 'ruling_served', basis: '冻结至2027年12月18日', date: '2027-03-01' }])
  // 2027-12-18 less seven days is 2027-12-11, a Saturday. Moved to Monday, 2027-12-13, it would
  // leave only five days.
  expect(renewal).toMatchObject({ due: '2027-12-11', rolled: false })
  // slice(1) drops the opening line, which is about the start. The others follow the computation:
  // 2027-03-01 counts as the first day, so the year ends on 2028-02-29 and not on 2028-03-01; the
  // earlier of that and 2027-12-18 is taken; then seven days come off. The order matters. With the
  // seven days taken off first, 2028-02-22 would be compared with 2027-12-18, and the very end of
  // the freeze would come out as the due day.
  expect(renewal?.explain.slice(1)).toEqual([
    '期间：1年，当日计入，最后一日为 2028-02-29',
    '按依据里写明的日期，到 2027-12-18 为止，两个日期取较早的一个',
    '申请续行要在届满 7 日前提出：2027-12-11',
    '期限届满日：2027-12-11',
  ])
})

// rulesOf picks rules by id and passes over an id in `also` that matches none, so a slip of
// spelling would drop a deadline without any error. This test is what notices it.
test('periods that run with another are in the table', () => {
  // The ids come from EXCEPTIONAL_RULES, where rulesOf looks, and not from DEADLINE_EXCEPTIONS: an
  // exception whose period is `none` has an id there but no rule, and naming it in `also` would
  // add nothing.
  const ids = EXCEPTIONAL_RULES.map(({ id }) => id)
  // `also` may be absent and then counts as empty. What the filter leaves are the ids without a
  // rule, so a failure names them.
  expect(DEADLINE_EXCEPTIONS.flatMap(({ also = [] }) => also).filter((id) => !ids.includes(id))).toEqual([])
})
