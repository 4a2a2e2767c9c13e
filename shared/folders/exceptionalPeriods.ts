// The cases in which the period of a general rule doesn't hold: what holds there, by which article, and how the program knows
// such a case. Where several signs fit, the first row counts.

import type { AnchorType, LawReference, Period } from './deadlineTypes'

/**
 * One row of the table. Anchor and rules say where it applies; sign, needs, unless and
 * isToldByCase say when; period and also say what runs then. Three shapes occur. A row with a sign
 * can be recognised from a text. One with a name but no sign, like civil-answer-abroad with its 30
 * days, waits to be chosen. One with empty rules and an empty name, like cheque-presentation, is
 * reached through the also of another row. Ids link the rows, so a renamed id must be changed in
 * every also that lists it.
 */
export type DeadlineException = {
  /** Also the id of the rule that computes there. */
  id: string
  /**
   * The kind of key date to which the row belongs. One paper can be entered under two kinds and
   * then needs two rows with ids of their own: courtFine builds one for ruling_served and one for
   * admin_act_known, capacityReview one for admin_act_known and one for labor_right_known. A row
   * listed in an also has the same anchor as the row that lists it, so both belong to the same key
   * date.
   */
  anchor: AnchorType
  /** The general rules that don't hold there. */
  rules: readonly string[]
  /** They hold all the same, and this period runs beside theirs. */
  isBeside?: boolean
  /** The kind of case, as a choice names it. Empty for a period that only runs with another one. */
  name: string
  /** How the basis of a key date tells it. Without it only the lawyer's own choice does. */
  sign?: RegExp
  /** What basis or case must tell besides. */
  needs?: RegExp
  /** The case's numbers and name may tell it too. */
  isToldByCase?: boolean
  /** What speaks against it. Where this is found too, or the case alone tells the exception and nothing could speak against it,
   *  the general period stays beside. */
  unless?: RegExp
  /**
   * Either a period to compute or the statement that the general one has no counterpart here.
   * NoPeriod has the field none, by which the two shapes can be told apart. It doesn't mean that
   * nothing runs: a small claim judgment has no appeal, yet its also adds the six months of
   * final-judgment-retrial. In unnamed-award the text of none gives both possible lengths, and
   * also adds both rows, because the words leave open which kind of award it is.
   */
  period: ExceptionalPeriod | NoPeriod
  /** Further exceptions whose periods run there too. */
  also?: readonly string[]
}

/**
 * Period brings amount and unit, such as 5 and day; this type adds what is shown to the lawyer and
 * how the result is to be treated. The table uses the units day, workday, month and year, so an
 * amount means little without its unit: 10 workdays in reconsideration-answer end later than the
 * 10 days of labor-arbitration-answer. The flags below are optional, and a period without them is
 * an ordinary one.
 */
export type ExceptionalPeriod = Period & {
  /**
   * Names the period for the lawyer and has to carry a reservation that the number alone would
   * hide, such as that an amount is only a general upper limit or that the notice of arbitration
   * decides. Labels aren't unique: the two rows for a trademark review decision share one, though
   * one counts 45 days from the date of dispatch and the other 30 from receipt. Use the id, not
   * the label, to tell rows apart.
   */
  label: string
  /** The start, where it isn't that of the general rule. */
  anchorLabel?: string
  /**
   * The article on which the period rests. The id in it comes in two styles: the procedure helpers
   * build a short one from a number, while article joins title and display number. Rows that cite
   * the civil code or the company law start from article and then replace its id with a short one
   * such as civil-code-0692. The spread has to come first there, since a later key wins and the
   * joined id would otherwise overwrite the short one.
   */
  lawRef: LawReference
  /**
   * The words of the law, which needn't contain the amount that is computed. Service by notice
   * quotes thirty days but computes 45 or 40, because the days for the appeal are added. A
   * trademark review decision sent online quotes thirty and computes 45, which includes the
   * fifteen days until it counts as served. The award of a commercial commission quotes six months
   * and computes 3. In such rows a note explains the difference, so quote, amount and note have to
   * be changed together.
   */
  lawQuote: string
  /**
   * Full sentences for what amount and unit can't say: other periods for the other party, a
   * different start, or when the lawyer may delete the entry. The rows that count in workday each
   * have a note saying that working days are meant, because the quoted article speaks only of
   * days. Keep to that when adding another such row, or the quote and the computed date will seem
   * to disagree.
   */
  notes?: readonly string[]
  /**
   * Set on limitation periods for insurance money, defects of auctioned goods, defective products
   * and air transport. It is left out for carriage by sea and for ships, where the note of
   * ship-limitation says that a letter of demand doesn't interrupt the time, and for bills and
   * cheques. A new row under claim_known therefore needs a decision of its own: being called a
   * limitation isn't enough to set the flag.
   */
  allowsInterruption?: boolean
  /**
   * Marks an amount that is only a legal bound, because the court sets the real period. The two
   * rows that use it point in opposite directions: the 7 days for evidence in a small claim are a
   * usual maximum, the 10 days in the second instance a minimum. The flag doesn't tell which, so
   * the label has to say it in brackets.
   */
  courtDetermined?: boolean
  /**
   * The right is lost with the last day even if that is a day off. For a rule with this flag
   * dueState takes the date itself as the last day. If it is Saturday 2026-12-26, then on the 27th
   * daysLeft is -1 and the state is overdue by 1 day. Without the flag the last day would move to
   * the 28th, the sum would be 1 - 2 = -1, and the event would still run on. restDayNote stays
   * empty for it too.
   */
  lapses?: boolean
}

/** In a word or two, and by which article. */
type NoPeriod = { none: string; law: string }

/**
 * Speaks against a criminal or administrative case, and so serves as unless in those rows: where
 * it is found as well, the general civil period stays beside the special one. 民事判决, a number with
 * 民初 and 买卖合同纠纷 fit. 刑事附带民事判决 doesn't, since 附带 stands directly before 民事; without the lookbehind
 * such a criminal judgment would also get a civil appeal period.
 */
const CIVIL = /(?<!附带)民(?:事|初|终)|纠纷/
/** A civil case knows neither 被告人 nor 被害人. 被告人保公司 is an insurer that is sued, and in 震旦办公诉鼎川 no state sues. */
const CRIMINAL_PROCEDURE = /刑事|刑自?初|被告人(?![保寿民])|被害人|自诉|(?<!办)公诉|附民|附带民事/
/** Many a criminal case is called by its offence alone: 李某诈骗案, 李某涉嫌走私案. In 王某诉李某诈骗 one sues for damages. */
const OFFENCE =
  /(?<![得赔谢请])罪|有期徒刑|拘役|缓刑|^(?!.*(?:诉|纠纷)).*(?:辩护|涉嫌[^，。；]{1,20}案|危险驾驶|醉驾|交通肇事|盗窃|诈骗|抢劫|敲诈|故意伤害|故意杀人|强奸|寻衅滋事|聚众斗殴|赌场|贩毒|毒品|帮信|非法吸收|职务侵占|挪用资金|挪用公款|受贿|行贿|贪污)/
/**
 * Either kind of sign is enough: words of the procedure such as 刑事 or 被害人, or an offence. The flag
 * s must be given here, because source carries only the pattern and not its flags. With it a dot
 * also passes line breaks, so a 诉 or 纠纷 on a later line still keeps a mere name of an offence,
 * such as 诈骗, from counting. The ^ in OFFENCE binds only the alternative in which it stands, so
 * 被告人 is found anywhere in the text.
 */
const CRIMINAL = new RegExp(`${CRIMINAL_PROCEDURE.source}|${OFFENCE.source}`, 's')
/** One that has been turned into an ordinary procedure can be appealed, and so can what was never one: 不是小额诉讼. */
const SMALL_CLAIM = /(?<![不非未没][^，。；]{0,6})小额(?:诉讼|程序)(?!.*转.{0,3}(?:普通|简易))/
/** Not the judgment that the second instance upholds or quashes: 驳回上诉，维持一审判决. */
const FIRST_INSTANCE = /(?<!(?:维持|撤销|变更|改变)[^，。；]{0,20})(?:一审|初字|[民刑行]初)/
/** What the second instance has decided. */
const FINAL =
  /二审(?:法院|民事|刑事|行政|已|当庭|生效|的){0,2}(?:宣?判|裁|维持|驳回|改判|撤|发回|文书|结果|[胜败]诉)|[（(]二审[）)]|终审|[民刑行]辖?终|驳回上诉|维持原判/
/** The paper that was served is told first. What is said behind it may be a plan or a fear, as in 判决书收到，二审改判希望不大, and
 *  then there still is an appeal. */
const NOT_TOLD_FIRST = new RegExp(
  `^(?!.*(?:[民刑行]辖?终|[（(]二审[）)]|本(?:判决|裁定)为终审)|[\\d年月日号\\s./-]*(?:(?!判决|裁定)[^，。；\\s])*(?:${FINAL.source}))`,
  's',
)

/** Such a paper comes before a judgment: beside one it was only what the parties disputed. */
const withoutJudgment = (paper: RegExp) => new RegExp(`^(?!.*判决).*(?:${paper.source})`, 's')
/** Each district has a commission for work, and some have one for farm land. For trade only the larger cities have one, by whose name
 *  it goes: 北京仲裁委员会, 深圳国际仲裁院, 沪仲案字. */
const OF_OTHERS =
  /劳动|劳务|人事|劳人?仲|工资|报酬|工伤|社保|社会保险|福利|经济补偿|竞业|聘用|集体合同|用工|员工|职工|用人单位|加班|辞退|离职|承包经营|农村土地/
/**
 * Builds a test that fails as soon as one word of OF_OTHERS occurs anywhere, and otherwise looks
 * for one of the signs. The signs are put into a group, so a list divided by bars can be passed
 * in. 买卖合同纠纷 passes when 合同纠纷 is among the signs; 劳动合同纠纷 contains the same words but fails because
 * of 劳动. A text refused here goes on to the rows below, where the labor ones share the sign.
 */
const ofTrade = (signs: string) => new RegExp(`^(?!.*(?:${OF_OTHERS.source})).*(?:${signs})`, 's')
/**
 * A string and not a RegExp, since ofTrade puts it into a larger pattern and one row adds another
 * sign to it. The lookbehind tests the second of the two characters before 仲裁委员会. In 北京仲裁委员会 that
 * is 京, which fits. In 朝阳区仲裁委员会 it is 区 and in 收到仲裁委员会 it is 到, so neither names a commission for
 * trade. 劳动仲裁委员会 would fit here and is kept out by OF_OTHERS, so this list shouldn't be used
 * without ofTrade.
 */
const TRADE_COMMISSION = '商事仲裁|贸仲|国际仲裁|[一-龥]{2}(?<![区县旗市到收由经向该本服在的和])仲裁委员会|仲[裁案]?字'
/**
 * Finds an arbitral award as long as neither 判决 nor 调解书 occurs in the text. The inner ^ still
 * works behind the outer .* because it can match only at the very start, which forces that .* to
 * be empty. Four rows use this sign. Farm land, trade and labor narrow it with needs, and
 * unnamed-award takes what is left. That last row must stay behind the others: placed before them
 * it would take every award, and no kind would be recognised any more.
 */
const AWARD = withoutJudgment(
  /^(?!.*调解书).*(?:(?<!法院)裁决书|仲裁.{0,12}裁决|裁决.{0,12}仲裁|贸仲|仲[裁案]?字|(?:劳动|人事).{0,8}裁决)/,
)
/** 收到传票，员工不服仲裁裁决 */
const FROM_COURT = /起诉|法院|传票/

/** Whatever else is in it, a ruling that ends the suit or decides on the jurisdiction can be appealed. */
const withoutAppeal = (ruling: RegExp) => new RegExp(`^(?!.*(?:不予受理|驳回起诉|管辖)).*(?:${ruling.source})`, 's')
/** What decides on an objection names the seizure against which it was raised: 驳回案外人异议，房屋继续查封. */
const withoutObjection = (ruling: RegExp) =>
  new RegExp(
    `^(?!.*(?:执异|(?<!保全)异议[^，。；]{0,8}(?:驳回|裁定|成立)|驳回[^，。；]{0,12}(?<!保全)异议))${withoutAppeal(ruling).source}`,
    's',
  )

/**
 * The marks at which LIFTS ends a clause, kept as text because that pattern is put together from
 * strings. A line break counts as an end, so notes on separate lines are judged apart.
 * clauseWithout lists the same four marks in its own character class. Both lists have to stay the
 * same: otherwise a stretch could run across a mark that is taken for the end of a clause
 * elsewhere.
 */
const CLAUSE_END = '[，。；\\n]'
/**
 * A stretch within one clause in which none of the given words begins. The lookahead is repeated
 * before each character, and the stretch may be empty. With the words of LIFTING, 账户冻结已解除 can be
 * taken only up to 已. LIFTS then asks for the end of the clause, finds 解除 instead, and so doesn't
 * count this clause as a freeze that goes on. The words may be a list divided by bars, since the
 * lookahead encloses them.
 */
const clauseWithout = (words: string) => `(?:(?!${words})[^，。；\\n])*`
/**
 * Grouped, because it is put into the middle of longer patterns, where bare bars would split the
 * whole expression. LIFTS uses it on both sides of 解除, for 解除查封 as well as for 冻结已解除. The list is
 * wider than the one in the opening lookahead of LIFTS, which leaves out 保全: in 收到保全裁定，解除冻结 the
 * first clause names only the ruling and must not count as a freeze that remains.
 */
const FREEZE = '(?:保全|冻结|查封|扣押)'
/**
 * What undoes a freeze. LIFTS uses the list to rule out a text in which some clause names a freeze
 * without one of these words. In 解除对房屋的查封，继续冻结账户 the first clause lifts but the second doesn't, so
 * the text isn't taken as a lifting. It goes on to preservation-reconsideration, which also brings
 * the date for renewing the freeze. The bars need no group here, as the list stands only inside
 * the lookahead of clauseWithout.
 */
const LIFTING = '解除|解封|解冻'
/** A plan, a condition or a refusal lifts nothing: 准备申请解除冻结, 驳回解除保全的申请. */
const NOT_ORDERED = '不(?!动产)|驳回|申请(?!人)|请求|要求|准备|可|拟|如(?!下)|需|若|想|待|到期|届满|自动'
/** The ruling ends the freeze and leaves no other: each clause that names one lifts it. */
const LIFTS = new RegExp(
  `^(?!(?:.*${CLAUSE_END})?${clauseWithout(LIFTING)}(?:冻结|查封|扣押)${clauseWithout(LIFTING)}(?:${CLAUSE_END}|$))` +
    `(?:.*${CLAUSE_END})?${clauseWithout(NOT_ORDERED)}` +
    `(?:解除[^，。；\\n]{0,40}${FREEZE}|${FREEZE}${clauseWithout(NOT_ORDERED)}解除|解封|解冻)`,
  's',
)
/** Nothing was frozen at all. */
const FREEZES_NOTHING =
  /^(?!.*(?:冻结|查封|扣押)).*先予执行|驳回(?:(?!解除|异议|复议)[^，。；]){0,20}(?:保全|冻结|查封|扣押)(?:(?!解除|异议|复议)[^，。；]){0,8}(?:申请|请求)/s

/**
 * Makes the reference from the article's number in two forms, one to be read and one with four
 * digits for the id, as in 第一百七十四条 and 0174, which gives civil-procedure-law-0174. Nothing
 * compares the two, so a slip in either would show one article and point to another. The paragraph
 * is given only where a single paragraph carries the period; otherwise the key is there with the
 * value undefined.
 */
const civilProcedure = (displayNumber: string, number: string, paragraph?: number): LawReference => ({
  lawTitle: '中华人民共和国民事诉讼法',
  displayNumber,
  articleId: `civil-procedure-law-${number}`,
  paragraph,
})
/**
 * The article on criminal appeals, used as it is for judgments and for rulings. Two other rows
 * spread it to keep the title and replace the rest: criminal-protest-request with article 229 and
 * non-prosecution-complaint with article 180. Both replace displayNumber and articleId together;
 * with only one of them changed, the text and the id would name different articles. Rows share
 * this object, so it should be copied and not altered.
 */
const criminalProcedure: LawReference = {
  lawTitle: '中华人民共和国刑事诉讼法',
  displayNumber: '第二百三十条',
  articleId: 'criminal-procedure-law-0230',
}
/**
 * Like civilProcedure but without a paragraph, so a row that has to point to one needs the
 * parameter added first. The readable number and the four digits must again name the same article.
 * 第八十五条 with 0085 serves two rows, since that article covers both judgments and rulings: 15 days
 * for the one and 10 for the other. The amount therefore can't be derived from the reference.
 */
const administrativeProcedure = (displayNumber: string, number: string): LawReference => ({
  lawTitle: '中华人民共和国行政诉讼法',
  displayNumber,
  articleId: `administrative-procedure-law-${number}`,
})
/** Of a law that the library knows under an id of its own: there the article is found by title and number. */
const article = (lawTitle: string, displayNumber: string, paragraph?: number): LawReference => ({
  lawTitle,
  displayNumber,
  articleId: `${lawTitle}${displayNumber}`,
  paragraph,
})
/**
 * One article with four periods, shared by four rows: 3 months for repeated recourse, 6 months
 * against the drawer of a cheque, 6 months against prior holders, 2 years against drawer or
 * acceptor of a bill. The reference is the same in each, so the number in brackets at the start of
 * the quote tells which item is meant. It has to stand below article, because a function held in a
 * const can't be called before its line has run.
 */
const BILLS = article('中华人民共和国票据法', '第十七条')
/**
 * The full title is part of the id that article builds, so it works as a key and not only as text.
 * A changed character would change the id in every row that uses it, among them the reviews of
 * preservation rulings and of court fines and the periods for evidence. The notes and the law
 * texts of NoPeriod use the short form 民事诉讼法解释, which must not be passed to article.
 */
const CIVIL_INTERPRETATION = '最高人民法院关于适用《中华人民共和国民事诉讼法》的解释'

/**
 * Holds the count for judgments and the one for rulings in one sentence, so both criminal appeal
 * rows quote it: one computes 10 days, the other 5. Whoever edits a row has to take the half that
 * fits its anchor, judgment_served or ruling_served. criminal-protest-request has a quote of its
 * own, since its 5 days belong to the request of the victim and not to an appeal, and it adds the
 * 10 days through also.
 */
const CRIMINAL_QUOTE =
  '不服判决的上诉和抗诉的期限为十日，不服裁定的上诉和抗诉的期限为五日，从接到判决书、裁定书的第二日起算。'
/**
 * Quoted by the administrative judgment row with 15 days and by the ruling row with 10, each
 * taking its own half. In both groups the criminal row stands before the administrative one. A
 * text with signs of both kinds therefore gets the criminal period, which is the shorter: 10 days
 * instead of 15 for a judgment, 5 instead of 10 for a ruling.
 */
const ADMINISTRATIVE_QUOTE =
  '当事人不服人民法院第一审判决的，有权在判决书送达之日起十五日内向上一级人民法院提起上诉。当事人不服人民法院第一审裁定的，有权在裁定书送达之日起十日内向上一级人民法院提起上诉。'
/**
 * Covers judgments and rulings with one number, which is why noDomicile can quote it under three
 * anchors and needs no parameter for the days, unlike publicNotice, where the days for the appeal
 * differ. The row civil-answer-abroad has 30 days as well, but for the answer to a complaint. It
 * cites another article and must not take this quote.
 */
const NO_DOMICILE_QUOTE =
  '在中华人民共和国领域内没有住所的当事人，不服第一审人民法院判决、裁定的，有权在判决书、裁定书送达之日起三十日内提起上诉。'

/**
 * Contains two periods, and two rows quote it: mistake-rescission with 90 days and
 * contract-rescission with 1 year. Their order matters, since 因重大误解撤销合同 fits the signs of both:
 * 重大误解 for the first, 撤销 for the second. As the row for mistakes comes first, such a contract gets
 * 90 days. The other way round it would get a year, and the right would be gone long before the
 * date shown.
 */
const RESCISSION_QUOTE =
  '有下列情形之一的，撤销权消灭：（一）当事人自知道或者应当知道撤销事由之日起一年内、重大误解的当事人自知道或者应当知道撤销事由之日起九十日内没有行使撤销权；'

/**
 * One object for three rows: a lifted freeze, a refused one and an ordinary preservation ruling. A
 * change here reaches them all. The rows differ in what follows. Only the last adds
 * freeze-renewal, since after a lifting or a refusal nothing is left to renew. 裁定解除冻结 brings just
 * these 5 days, 裁定冻结存款 brings them and the renewal after 1 year. The two narrow rows must stand
 * first, because the sign of the last one, with 冻结 in it, fits both texts.
 */
const PRESERVATION_REVIEW: ExceptionalPeriod = {
  label: '保全、先予执行裁定复议期限',
  amount: 5,
  unit: 'day',
  lawRef: article(CIVIL_INTERPRETATION, '第一百七十一条'),
  lawQuote: '当事人对保全或者先予执行裁定不服的，可以自收到裁定书之日起五日内向作出裁定的人民法院申请复议。',
  notes: ['复议期间不停止裁定的执行（民事诉讼法第一百一十一条）。'],
}

/**
 * Used for the three civil appeals: against judgments, rulings and rulings on jurisdiction. There
 * is no sign, so the row waits for the lawyer's choice and can't take a text away from another
 * row, wherever it stands. The id is made from the rule, as in civil-appeal-judgment-abroad, so
 * renaming the rule renames this exception too. Label and article speak of appeals; the answer to
 * a complaint from abroad therefore has a row of its own.
 */
const noDomicile = (anchor: AnchorType, rule: string): DeadlineException => ({
  id: `${rule}-abroad`,
  anchor,
  rules: [rule],
  name: '在国内没有住所',
  period: {
    label: '民事上诉期（在国内没有住所）',
    amount: 30,
    unit: 'day',
    lawRef: civilProcedure('第二百八十六条', '0286'),
    lawQuote: NO_DOMICILE_QUOTE,
  },
})

/** Some take it for an act of an authority, others for what an employee learns. */
const capacityReview = (id: string, anchor: AnchorType, rules: string[], isBeside = false): DeadlineException => ({
  id,
  anchor,
  rules,
  isBeside,
  name: '劳动能力鉴定结论',
  sign: /劳动能力.{0,4}鉴定.{0,4}(?:结论|决定|书|[一二三四五六七八九十]级)/,
  period: {
    label: '劳动能力再次鉴定申请期限',
    anchorLabel: '收到鉴定结论之日',
    amount: 15,
    unit: 'day',
    lawRef: article('工伤保险条例', '第二十六条'),
    lawQuote:
      '申请鉴定的单位或者个人对设区的市级劳动能力鉴定委员会作出的鉴定结论不服的，可以在收到该鉴定结论之日起15日内向省、自治区、直辖市劳动能力鉴定委员会提出再次鉴定申请。',
  },
})

/** The day of publication is what one knows: service follows thirty days later. */
const publicNotice = (anchor: AnchorType, rule: string, appealDays: number): DeadlineException => ({
  id: `${rule}-notice`,
  anchor,
  rules: [rule],
  name: '公告送达',
  // Notice given to another party starts no period of one's own.
  sign: /(?<!(?:对|向|被告|原告|第三人)[^，。；]{0,12})(?:公告|登报)送达/,
  unless: /签收|收到|领取|拿到/,
  period: {
    label: '公告送达后的上诉期',
    anchorLabel: '发出公告之日',
    amount: 30 + appealDays,
    unit: 'day',
    lawRef: civilProcedure('第九十五条', '0095'),
    lawQuote: '自发出公告之日起，经过三十日，即视为送达。',
    notes: [`公告三十日满即视为送达，再加 ${appealDays} 日上诉期（同法第一百七十一条）。`],
  },
})

/**
 * The parameter kind is name and switch at once: exactly 判决 rules out 重审, any other text rules out
 * words of enforcement. 二审驳回上诉，维持一审判决 fits: FIRST_INSTANCE passes over an 一审 that follows 维持, and
 * FINAL finds 二审驳回. As this is told first, unless doesn't match and no appeal period stays beside.
 * A plain 一审判决 is refused at once. Only the row for judgments passes an also, which brings the six
 * months for a retrial.
 */
const secondInstance = (anchor: AnchorType, rule: string, kind: string, also: string[] = []): DeadlineException => ({
  also,
  id: `${rule}-final`,
  anchor,
  rules: [rule],
  name: `二审${kind}`,
  // A judgment after 发回重审 is one of the first instance again, and one that is enforced may be final.
  sign: new RegExp(
    `^(?!.*(?:${FIRST_INSTANCE.source}|${kind === '判决' ? '重审' : '执异|执行.{0,4}异议|案外人'})).*(?:${FINAL.source})`,
    's',
  ),
  unless: NOT_TOLD_FIRST,
  period: { none: '不能上诉', law: '民事诉讼法第一百八十二条' },
})

/** Whoever enters such a decision finds no day of its own: some take it for a ruling, others for an act of an authority. */
const courtFine = (id: string, anchor: AnchorType, rules: string[], sign: RegExp): DeadlineException => ({
  id,
  anchor,
  rules,
  name: '法院罚款、拘留决定',
  sign,
  period: {
    label: '罚款、拘留决定复议期限',
    anchorLabel: '收到决定书之日',
    amount: 3,
    unit: 'day',
    lawRef: article(CIVIL_INTERPRETATION, '第一百八十五条'),
    lawQuote: '被罚款、拘留的人不服罚款、拘留决定申请复议的，应当自收到决定书之日起三日内提出。',
  },
})

/**
 * Within one anchor the order decides, so narrow signs stand before broad ones. 商标驳回复审决定，网上发文 fits
 * all four trademark rows. The first gives 45 days from dispatch; were the last, which asks for
 * little more than 商标, to stand first, it would give 15 from receipt. Put a new row above each row
 * whose sign also fits its texts, and keep catch-alls such as unappealable-ruling low in their
 * group. The entries of also are plain strings, so the compiler won't notice an id that no row
 * has.
 */
export const DEADLINE_EXCEPTIONS: readonly DeadlineException[] = [
  {
    id: 'appeal-answer',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '上诉状副本',
    sign: /^(?!.*起诉状).*上诉/s,
    period: {
      label: '二审答辩期限',
      anchorLabel: '收到上诉状副本之日',
      amount: 15,
      unit: 'day',
      lawRef: civilProcedure('第一百七十四条', '0174', 1),
      lawQuote:
        '原审人民法院收到上诉状，应当在五日内将上诉状副本送达对方当事人，对方当事人在收到之日起十五日内提出答辩状。',
    },
  },
  {
    id: 'commercial-arbitration-answer',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '商事仲裁申请书副本',
    sign: /^(?!.*起诉状).*仲裁/s,
    needs: ofTrade(`${TRADE_COMMISSION}|合同纠纷`),
    unless: FROM_COURT,
    period: {
      label: '商事仲裁答辩期限（以仲裁通知为准）',
      anchorLabel: '收到仲裁申请书副本之日',
      amount: 10,
      unit: 'day',
      lawRef: article('中华人民共和国仲裁法', '第二十五条', 2),
      lawQuote: '被申请人收到仲裁申请书副本后，应当在仲裁规则规定的期限内向仲裁委员会提交答辩书。',
      notes: ['期限由仲裁规则规定，各仲裁机构不同。这里按较短的十日推算，请以仲裁通知写明的为准。'],
    },
  },
  {
    id: 'labor-arbitration-answer',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '劳动仲裁申请书副本',
    sign: /^(?!.*起诉状).*仲裁/s,
    unless: FROM_COURT,
    period: {
      label: '劳动仲裁答辩期限',
      anchorLabel: '收到仲裁申请书副本之日',
      amount: 10,
      unit: 'day',
      lawRef: article('中华人民共和国劳动争议调解仲裁法', '第三十条', 2),
      lawQuote: '被申请人收到仲裁申请书副本后，应当在十日内向劳动争议仲裁委员会提交答辩书。',
    },
  },
  {
    id: 'reconsideration-answer',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '行政复议申请书副本',
    sign: /^(?!.*起诉状).*复议/s,
    unless: FROM_COURT,
    period: {
      label: '行政复议答复、举证期限',
      anchorLabel: '收到行政复议申请书副本之日',
      amount: 10,
      unit: 'workday',
      lawRef: article('中华人民共和国行政复议法', '第四十八条'),
      lawQuote:
        '被申请人应当自收到行政复议申请书副本或者行政复议申请笔录复印件之日起十日内，提出书面答复，并提交作出行政行为的证据、依据和其他有关材料。',
      notes: ['这里的十日是工作日（同法第八十八条）。适用简易程序的只有五个工作日（第五十四条）。'],
    },
  },
  {
    id: 'admin-answer',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '行政起诉状副本',
    sign: /行政(?:起诉|诉讼|案)|行初/,
    unless: CIVIL,
    isToldByCase: true,
    also: ['admin-jurisdiction-objection'],
    period: {
      label: '行政机关答辩、举证期限',
      amount: 15,
      unit: 'day',
      lawRef: administrativeProcedure('第六十七条', '0067'),
      lawQuote:
        '被告应当在收到起诉状副本之日起十五日内向人民法院提交作出行政行为的证据和所依据的规范性文件，并提出答辩状。',
    },
  },
  {
    id: 'admin-jurisdiction-objection',
    anchor: 'complaint_served',
    rules: [],
    name: '',
    period: {
      label: '管辖权异议期限',
      amount: 15,
      unit: 'day',
      lawRef: article('最高人民法院关于适用《中华人民共和国行政诉讼法》的解释', '第十条'),
      lawQuote: '人民法院受理案件后，被告提出管辖异议的，应当在收到起诉状副本之日起十五日内提出。',
    },
  },
  {
    id: 'civil-answer-abroad',
    anchor: 'complaint_served',
    rules: ['civil-answer', 'jurisdiction-objection'],
    name: '在国内没有住所',
    period: {
      label: '答辩、管辖权异议期限（在国内没有住所）',
      amount: 30,
      unit: 'day',
      lawRef: civilProcedure('第二百八十五条', '0285'),
      lawQuote:
        '被告在中华人民共和国领域内没有住所的，人民法院应当将起诉状副本送达被告，并通知被告在收到起诉状副本后三十日内提出答辩状。',
    },
  },

  secondInstance('judgment_served', 'civil-appeal-judgment', '判决', ['final-judgment-retrial']),
  {
    id: 'final-judgment-retrial',
    anchor: 'judgment_served',
    rules: [],
    name: '',
    period: {
      label: '申请再审期限',
      amount: 6,
      unit: 'month',
      lawRef: civilProcedure('第二百一十六条', '0216'),
      lawQuote: '当事人申请再审，应当在判决、裁定发生法律效力后六个月内提出',
      notes: [
        '终审判决送达就生效，不能上诉。小额诉讼案件向原审人民法院申请再审（民事诉讼法解释第四百二十四条）。',
        '刑事案件的申诉没有这个期限（刑事诉讼法第二百五十二条）。',
      ],
    },
  },
  {
    id: 'criminal-protest-request',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '被害人请求抗诉',
    sign: /请求.{0,8}抗诉|被害人|附带民事/,
    unless: CIVIL,
    also: ['criminal-appeal-judgment'],
    period: {
      label: '被害人请求抗诉期限',
      amount: 5,
      unit: 'day',
      lawRef: {
        ...criminalProcedure,
        displayNumber: '第二百二十九条',
        articleId: 'criminal-procedure-law-0229',
      },
      lawQuote:
        '被害人及其法定代理人不服地方各级人民法院第一审的判决的，自收到判决书后五日以内，有权请求人民检察院提出抗诉。',
      notes: [
        '被害人不能对刑事部分上诉，只能请求抗诉；是附带民事诉讼原告人的，可以就附带民事部分上诉，期限为十日（同法第二百二十七条、第二百三十条）。',
      ],
    },
  },
  {
    id: 'criminal-appeal-judgment',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '刑事判决',
    sign: CRIMINAL,
    unless: CIVIL,
    isToldByCase: true,
    period: {
      label: '刑事一审判决上诉期',
      amount: 10,
      unit: 'day',
      lawRef: criminalProcedure,
      lawQuote: CRIMINAL_QUOTE,
    },
  },
  {
    id: 'small-claim-judgment',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '小额诉讼判决',
    sign: SMALL_CLAIM,
    also: ['final-judgment-retrial'],
    period: { none: '不能上诉', law: '民事诉讼法第一百六十五条' },
  },
  {
    id: 'admin-appeal-judgment',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '行政判决',
    sign: /行政(?:判决|诉讼|案)|行初/,
    unless: CIVIL,
    isToldByCase: true,
    period: {
      label: '行政一审判决上诉期',
      amount: 15,
      unit: 'day',
      lawRef: administrativeProcedure('第八十五条', '0085'),
      lawQuote: ADMINISTRATIVE_QUOTE,
    },
  },
  {
    id: 'farm-land-award-suit',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '农村土地承包仲裁裁决',
    sign: AWARD,
    needs: /承包经营|农村土地/,
    period: {
      label: '土地承包仲裁裁决后起诉期限',
      anchorLabel: '收到仲裁裁决书之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国农村土地承包经营纠纷调解仲裁法', '第四十八条'),
      lawQuote:
        '当事人不服仲裁裁决的，可以自收到裁决书之日起三十日内向人民法院起诉。逾期不起诉的，裁决书即发生法律效力。',
    },
  },
  {
    id: 'commercial-award-revocation',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '商事仲裁裁决',
    // Each calls itself final.
    sign: AWARD,
    needs: ofTrade(TRADE_COMMISSION),
    period: {
      label: '申请撤销仲裁裁决期限',
      anchorLabel: '收到仲裁裁决书之日',
      // The earlier date of two versions of the law.
      amount: 3,
      unit: 'month',
      lawRef: article('中华人民共和国仲裁法', '第五十九条'),
      lawQuote: '当事人申请撤销裁决的，应当自收到裁决书之日起六个月内提出。',
      notes: ['2026年3月1日起施行的仲裁法把六个月改为三个月，所以这里按三个月推算，请核对现行条文。'],
    },
  },
  {
    id: 'labor-final-award',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '劳动终局裁决（用人单位）',
    sign: withoutJudgment(/(?<!非)终局裁决|(?<!非)终局.{0,12}仲裁|仲裁.{0,12}(?<!非)终局/),
    also: ['labor-award-suit'],
    period: {
      label: '用人单位申请撤销终局裁决期限',
      anchorLabel: '收到仲裁裁决书之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国劳动争议调解仲裁法', '第四十九条'),
      lawQuote:
        '用人单位有证据证明本法第四十七条规定的仲裁裁决有下列情形之一，可以自收到仲裁裁决书之日起三十日内向劳动争议仲裁委员会所在地的中级人民法院申请撤销裁决',
      notes: ['用人单位对终局裁决不能起诉；十五日的起诉期限是劳动者的（第四十八条）。'],
    },
  },
  {
    id: 'labor-award-suit',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '劳动仲裁裁决',
    sign: AWARD,
    needs: OF_OTHERS,
    period: {
      label: '劳动仲裁裁决后起诉期限',
      anchorLabel: '收到仲裁裁决书之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国劳动争议调解仲裁法', '第五十条'),
      lawQuote:
        '当事人对本法第四十七条规定以外的其他劳动争议案件的仲裁裁决不服的，可以自收到仲裁裁决书之日起十五日内向人民法院提起诉讼；期满不起诉的，裁决书发生法律效力。',
      notes: [
        '终局裁决只有劳动者可以起诉（第四十八条）；用人单位自收到裁决书之日起三十日内向中级人民法院申请撤销（第四十九条）。',
      ],
    },
  },
  {
    id: 'unnamed-award',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '没写明哪种的仲裁裁决',
    // The cause alone is no proof: who rides or sings under a contract may have been before the commission for work.
    sign: AWARD,
    also: ['labor-award-suit', 'commercial-award-revocation'],
    period: { none: ' 15 日或 3 个月', law: '劳动争议调解仲裁法第五十条、仲裁法第五十九条' },
  },
  {
    id: 'payment-order-objection',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '支付令',
    sign: withoutJudgment(/支付令/),
    period: {
      label: '支付令异议期限',
      anchorLabel: '收到支付令之日',
      amount: 15,
      unit: 'day',
      lawRef: civilProcedure('第二百二十七条', '0227', 2),
      lawQuote: '债务人应当自收到支付令之日起十五日内清偿债务，或者向人民法院提出书面异议。',
    },
  },
  {
    id: 'mediation-agreement',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '调解书',
    sign: withoutJudgment(/调解书/),
    period: { none: '不能上诉', law: '民事诉讼法第一百条' },
  },
  {
    id: 'special-procedure-judgment',
    anchor: 'judgment_served',
    rules: ['civil-appeal-judgment'],
    name: '特别程序判决、除权判决',
    sign: /民[特催]\d|除权判决/,
    unless: /[民刑行]初/,
    period: { none: '不能上诉', law: '民事诉讼法第一百八十五条' },
  },
  publicNotice('judgment_served', 'civil-appeal-judgment', 15),
  noDomicile('judgment_served', 'civil-appeal-judgment'),

  courtFine('court-fine-ruling', 'ruling_served', ['civil-appeal-ruling'], /(?:罚款|拘留)决定|司法(?:罚款|拘留)/),
  {
    id: 'preservation-lifted',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '解除保全裁定',
    sign: withoutObjection(LIFTS),
    period: PRESERVATION_REVIEW,
  },
  {
    id: 'preservation-refused',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '先予执行、驳回保全申请',
    sign: withoutObjection(FREEZES_NOTHING),
    period: PRESERVATION_REVIEW,
  },
  {
    id: 'pre-suit-preservation',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '诉前保全裁定',
    sign: withoutObjection(/诉前/),
    also: ['preservation-reconsideration', 'freeze-renewal'],
    period: {
      label: '诉前保全后起诉、申请仲裁期限',
      anchorLabel: '采取保全措施之日',
      amount: 30,
      unit: 'day',
      lawRef: civilProcedure('第一百零四条', '0104', 3),
      lawQuote: '申请人在人民法院采取保全措施后三十日内不依法提起诉讼或者申请仲裁的，人民法院应当解除保全。',
      notes: ['最后一日是休息日的也不要等到顺延：法院可能按满三十日解除保全。'],
    },
  },
  {
    id: 'protection-order-reconsideration',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '人身安全保护令',
    sign: /保护令/,
    period: {
      label: '人身安全保护令复议期限',
      anchorLabel: '裁定作出之日',
      amount: 5,
      unit: 'day',
      lawRef: article('中华人民共和国反家庭暴力法', '第三十一条'),
      lawQuote:
        '申请人对驳回申请不服或者被申请人对人身安全保护令不服的，可以自裁定生效之日起五日内向作出裁定的人民法院申请复议一次。',
      notes: ['人身安全保护令自作出之日起生效（同法第三十条），所以不从收到之日起算。'],
    },
  },
  {
    id: 'preservation-reconsideration',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '保全裁定',
    sign: withoutObjection(/保全|冻结|查封|扣押|财保|冻了|封了/),
    also: ['freeze-renewal'],
    period: PRESERVATION_REVIEW,
  },
  {
    id: 'freeze-renewal',
    anchor: 'ruling_served',
    rules: [],
    name: '',
    period: {
      label: '续行冻结银行存款期限',
      anchorLabel: '冻结之日（这里按裁定书送达之日）',
      amount: 1,
      unit: 'year',
      lawRef: article('最高人民法院关于人民法院办理财产保全案件若干问题的规定', '第十八条', 1),
      lawQuote:
        '申请保全人申请续行财产保全的，应当在保全期限届满七日前向人民法院提出；逾期申请或者不申请的，自行承担不能续行保全的法律后果。',
      lapses: true,
      notes: [
        '冻结往往早于送达，到期即失效，休息日也不顺延：请以裁定书、协助执行通知书写明的届满日为准。申请保全的一方要在届满七日前申请续行，过了这一天也要马上申请；被保全的一方可以删除这一条。',
        '冻结银行存款最长一年，查封、扣押动产两年，查封不动产、冻结其他财产权三年（民事诉讼法解释第四百八十五条）。',
      ],
    },
  },
  secondInstance('ruling_served', 'civil-appeal-ruling', '裁定'),
  {
    id: 'criminal-appeal-ruling',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '刑事裁定',
    sign: CRIMINAL,
    unless: CIVIL,
    isToldByCase: true,
    period: {
      label: '刑事一审裁定上诉期',
      amount: 5,
      unit: 'day',
      lawRef: criminalProcedure,
      lawQuote: CRIMINAL_QUOTE,
    },
  },
  {
    id: 'enforcement-third-party-suit',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '案外人异议裁定',
    sign: withoutAppeal(/案外人/),
    period: {
      label: '执行异议之诉起诉期限',
      amount: 15,
      unit: 'day',
      lawRef: civilProcedure('第二百三十八条', '0238'),
      lawQuote:
        '案外人、当事人对裁定不服，认为原判决、裁定错误的，依照审判监督程序办理；与原判决、裁定无关的，可以自裁定送达之日起十五日内向人民法院提起诉讼。',
    },
  },
  {
    id: 'added-debtor-suit',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '追加、变更被执行人裁定',
    sign: /(?:追加|变更)[^，。；]{0,20}(?:被执行人|执行当事人)/,
    also: ['enforcement-objection-reconsideration'],
    period: {
      label: '执行异议之诉起诉期限（追加被执行人）',
      amount: 15,
      unit: 'day',
      lawRef: article('最高人民法院关于民事执行中变更、追加当事人若干问题的规定', '第三十二条'),
      lawQuote:
        '被申请人或申请人对执行法院依据本规定第十四条第二款、第十七条至第二十一条规定作出的变更、追加裁定或驳回申请裁定不服的，可以自裁定书送达之日起十五日内，向执行法院提起执行异议之诉。',
      notes: ['追加股东、出资人、有限合伙人等要起诉，其他情形向上一级人民法院申请复议（同规定第三十条）。'],
    },
  },
  {
    id: 'enforcement-objection-reconsideration',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '执行行为异议裁定',
    sign: /执异|执行.{0,4}异议/,
    period: {
      label: '执行异议裁定复议期限',
      amount: 10,
      unit: 'day',
      lawRef: civilProcedure('第二百三十六条', '0236'),
      lawQuote: '当事人、利害关系人对裁定不服的，可以自裁定送达之日起十日内向上一级人民法院申请复议。',
    },
  },
  {
    id: 'admin-appeal-ruling',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '行政裁定',
    sign: /行政(?:裁定|诉讼|案)|行初/,
    unless: CIVIL,
    isToldByCase: true,
    period: {
      label: '行政一审裁定上诉期',
      amount: 10,
      unit: 'day',
      lawRef: administrativeProcedure('第八十五条', '0085'),
      lawQuote: ADMINISTRATIVE_QUOTE,
    },
  },
  {
    id: 'small-claim-ruling',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '小额诉讼裁定',
    sign: SMALL_CLAIM,
    period: { none: '不能上诉', law: '民事诉讼法解释第二百七十六条、第二百七十七条' },
  },
  {
    id: 'special-procedure-objection',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '实现担保物权、确认调解协议裁定',
    sign: /实现担保物权|确认.{0,4}调解/,
    period: {
      label: '特别程序裁定异议期限',
      anchorLabel: '收到裁定之日',
      amount: 15,
      unit: 'day',
      lawRef: article(CIVIL_INTERPRETATION, '第三百七十二条', 2),
      lawQuote:
        '对人民法院作出的确认调解协议、准许实现担保物权的裁定，当事人有异议的，应当自收到裁定之日起十五日内提出；利害关系人有异议的，自知道或者应当知道其民事权益受到侵害之日起六个月内提出。',
    },
  },
  {
    id: 'quashed-labor-award-suit',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '劳动仲裁裁决被撤销、不予执行',
    sign: /^(?!.*驳回).*(?:撤销|不予执行)[^，。；]{0,30}裁决|^(?!.*驳回).*裁决[^，。；]{0,10}(?:撤销|不予执行)/s,
    needs: /劳动|劳人?仲|人事/,
    period: {
      label: '劳动仲裁裁决被撤销后起诉期限',
      anchorLabel: '收到裁定书之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国劳动争议调解仲裁法', '第四十九条', 3),
      lawQuote:
        '仲裁裁决被人民法院裁定撤销的，当事人可以自收到裁定书之日起十五日内就该劳动争议事项向人民法院提起诉讼。',
      notes: ['裁定不予执行的，是收到裁定书之次日起三十日内（审理劳动争议案件解释（一）第二十四条）。'],
    },
  },
  {
    id: 'unappealable-ruling',
    anchor: 'ruling_served',
    rules: ['civil-appeal-ruling'],
    name: '其他裁定',
    sign: /^(?!.*(?:不予受理|驳回起诉|管辖)).*(?:准许.{0,6}撤|按.{0,6}撤诉|中止|终结|补正|笔误|再审申请|不予执行|(?<!驳回.*)(?:执行裁定|执恢?\d+号)(?!.*驳回))/s,
    period: { none: '不能上诉', law: '民事诉讼法第一百五十七条第二款' },
  },
  publicNotice('ruling_served', 'civil-appeal-ruling', 10),
  noDomicile('ruling_served', 'civil-appeal-ruling'),

  {
    id: 'small-claim-evidence',
    anchor: 'evidence_period_start',
    rules: ['evidence-period-first-instance'],
    name: '小额诉讼',
    sign: SMALL_CLAIM,
    period: {
      label: '小额诉讼举证期限（一般上限）',
      amount: 7,
      unit: 'day',
      lawRef: article(CIVIL_INTERPRETATION, '第二百七十五条'),
      lawQuote: '小额诉讼案件的举证期限由人民法院确定，也可以由当事人协商一致并经人民法院准许，但一般不超过七日。',
      courtDetermined: true,
    },
  },
  {
    id: 'second-instance-evidence',
    anchor: 'evidence_period_start',
    rules: ['evidence-period-first-instance'],
    name: '二审提供新证据',
    sign: /二审|[民行]终/,
    period: {
      label: '二审举证期限（法定下限）',
      amount: 10,
      unit: 'day',
      lawRef: article(CIVIL_INTERPRETATION, '第九十九条', 2),
      lawQuote: '人民法院确定举证期限，第一审普通程序案件不得少于十五日，当事人提供新的证据的第二审案件不得少于十日。',
      courtDetermined: true,
    },
  },

  {
    id: 'criminal-retrial',
    anchor: 'judgment_effective',
    rules: ['retrial-application'],
    name: '刑事申诉',
    sign: /刑事|刑自?[初终]|被告人(?![保寿民])|被害人|自诉|(?<!办)公诉/,
    unless: CIVIL,
    isToldByCase: true,
    period: { none: '不受此限', law: '刑事诉讼法第二百五十二条' },
  },
  {
    id: 'admin-retrial',
    anchor: 'judgment_effective',
    rules: ['retrial-application'],
    name: '行政案件',
    sign: /行政(?:判决|裁定|诉讼|案)|行[初终]/,
    unless: CIVIL,
    isToldByCase: true,
    period: {
      label: '行政案件申请再审期限',
      amount: 6,
      unit: 'month',
      lawRef: article('最高人民法院关于适用《中华人民共和国行政诉讼法》的解释', '第一百一十条'),
      lawQuote: '当事人向上一级人民法院申请再审，应当在判决、裁定或者调解书发生法律效力后六个月内提出。',
      notes: [
        '有新的证据、主要证据是伪造的、据以裁判的法律文书被撤销或者变更、审判人员枉法裁判的，自知道或者应当知道之日起六个月内提出（同条）。',
      ],
    },
  },

  {
    id: 'small-claim-jurisdiction-ruling',
    anchor: 'jurisdiction_ruling_served',
    rules: ['civil-appeal-jurisdiction-ruling'],
    name: '小额诉讼',
    sign: SMALL_CLAIM,
    period: { none: '不能上诉', law: '民事诉讼法解释第二百七十六条' },
  },
  secondInstance('jurisdiction_ruling_served', 'civil-appeal-jurisdiction-ruling', '裁定'),
  noDomicile('jurisdiction_ruling_served', 'civil-appeal-jurisdiction-ruling'),

  courtFine(
    'court-fine-act',
    'admin_act_known',
    ['admin-litigation', 'admin-reconsideration'],
    /法院[^，。；]{0,8}(?:罚款|拘留)决定|司法(?:罚款|拘留)/,
  ),
  {
    id: 'admin-suit-after-reconsideration',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '行政复议决定',
    // A first decision tells where to apply: 可以向复议机关申请复议.
    sign: /复议(?:申请)?[^，。；]{0,4}决定|(?<!向)复议机关|复议.{0,8}(?:维持|驳回|不予受理|逾期)/,
    // 收到处罚决定，怕复议维持
    unless: /^(?!.*复议(?:申请)?[^，。；]{0,4}决定).*决定.*复议/s,
    period: {
      label: '复议后行政诉讼起诉期限',
      anchorLabel: '收到复议决定书之日',
      amount: 15,
      unit: 'day',
      lawRef: administrativeProcedure('第四十五条', '0045'),
      lawQuote:
        '公民、法人或者其他组织不服复议决定的，可以在收到复议决定书之日起十五日内向人民法院提起诉讼。复议机关逾期不作决定的，申请人可以在复议期满之日起十五日内向人民法院提起诉讼。法律另有规定的除外。',
    },
  },
  capacityReview('work-capacity-act', 'admin_act_known', ['admin-litigation', 'admin-reconsideration']),
  {
    id: 'state-compensation-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '国家赔偿决定',
    sign: /(?:国家|行政|刑事|司法|不予)赔偿|赔偿决定/,
    also: ['state-compensation-review'],
    period: {
      label: '行政赔偿起诉期限',
      anchorLabel: '赔偿或者不予赔偿决定作出之日',
      amount: 3,
      unit: 'month',
      lawRef: article('中华人民共和国国家赔偿法', '第十四条', 2),
      lawQuote:
        '赔偿请求人对赔偿的方式、项目、数额有异议的，或者赔偿义务机关作出不予赔偿决定的，赔偿请求人可以自赔偿义务机关作出赔偿或者不予赔偿决定之日起三个月内，向人民法院提起诉讼。',
    },
  },
  {
    id: 'state-compensation-review',
    anchor: 'admin_act_known',
    rules: [],
    name: '',
    period: {
      label: '刑事赔偿复议申请期限',
      anchorLabel: '赔偿或者不予赔偿决定作出之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国国家赔偿法', '第二十四条', 2),
      lawQuote:
        '赔偿请求人对赔偿的方式、项目、数额有异议的，或者赔偿义务机关作出不予赔偿决定的，赔偿请求人可以自赔偿义务机关作出赔偿或者不予赔偿决定之日起三十日内，向赔偿义务机关的上一级机关申请复议。',
      notes: ['只用于公安机关、检察院、法院、看守所、监狱的刑事赔偿；行政赔偿的可以删除这一条。'],
    },
  },
  {
    id: 'penalty-hearing',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '行政处罚告知书',
    // Who fights a decision may tell that no such notice came before it.
    sign: /^(?!.*(?<!拟.{0,12})处罚决定).*(?:处罚|听证|事先)[^，。；]{0,6}告知[书单]/s,
    period: {
      label: '要求听证期限',
      anchorLabel: '收到告知书之日',
      amount: 5,
      unit: 'workday',
      lawRef: article('中华人民共和国行政处罚法', '第六十四条'),
      lawQuote: '当事人要求听证的，应当在行政机关告知后五日内提出；',
      notes: [
        '这里的五日是工作日（同法第八十五条）。',
        '告知书还不是处罚：复议、起诉和缴纳罚款的期限从处罚决定书起算，收到后请另加一个关键日期。',
      ],
    },
  },
  {
    id: 'accident-review',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '交通事故认定书',
    sign: /^(?!.*决定).*(?:事故(?:责任)?|责任|交警[^，。；]{0,6})认定/s,
    period: {
      label: '交通事故认定复核申请期限',
      anchorLabel: '交通事故认定书送达之日',
      amount: 3,
      unit: 'workday',
      lawRef: article('道路交通事故处理程序规定', '第七十一条'),
      lawQuote:
        '当事人对道路交通事故认定或者出具道路交通事故证明有异议的，可以自道路交通事故认定书或者道路交通事故证明送达之日起三日内提出书面复核申请。',
      notes: ['这里的三日是工作日（同规定第一百一十二条）。'],
    },
  },
  {
    id: 'non-prosecution-complaint',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '不起诉决定',
    sign: /不起诉决定|决定不起诉/,
    period: {
      label: '不服不起诉决定的申诉期限',
      anchorLabel: '收到不起诉决定书之日',
      amount: 7,
      unit: 'day',
      lawRef: { ...criminalProcedure, displayNumber: '第一百八十条', articleId: 'criminal-procedure-law-0180' },
      lawQuote: '被害人如果不服，可以自收到决定书后七日以内向上一级人民检察院申诉，请求提起公诉。',
      notes: ['被害人也可以不经申诉，直接向人民法院起诉（同条）。'],
    },
  },
  {
    id: 'refused-investigation-review',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '公安不予立案通知书',
    // Other authorities refuse cases too, and those can be sued.
    sign: /(?:公安|派出所|刑事|刑侦|经侦)[^，。；]{0,20}不予立案/,
    period: {
      label: '不予立案复议申请期限',
      anchorLabel: '收到不予立案通知书之日',
      amount: 7,
      unit: 'day',
      lawRef: article('公安机关办理刑事案件程序规定', '第一百七十九条', 1),
      lawQuote: '控告人对不予立案决定不服的，可以在收到不予立案通知书后七日以内向作出决定的公安机关申请复议',
      notes: ['也可以请求人民检察院监督立案（刑事诉讼法第一百一十三条）。'],
    },
  },
  {
    id: 'demolition-order-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '责令限期拆除',
    sign: /拆除|拆违|违建/,
    isToldByCase: true,
    period: {
      label: '责令限期拆除决定起诉期限',
      anchorLabel: '接到责令限期拆除决定之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国土地管理法', '第八十三条'),
      lawQuote:
        '建设单位或者个人对责令限期拆除的行政处罚决定不服的，可以在接到责令限期拆除决定之日起十五日内，向人民法院起诉。',
    },
  },
  {
    id: 'trademark-review-suit-online',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '商标评审决定（网上发文）',
    sign: /^(?!.*罚)(?=.*商标)(?=.*(?:网上|电子|发文日)).*(?:复审.{0,4}(?:决定|裁定)|评审|无效)/s,
    period: {
      label: '商标评审决定、裁定起诉期限',
      anchorLabel: '发文之日',
      amount: 45,
      unit: 'day',
      lawRef: article('中华人民共和国商标法', '第三十四条'),
      lawQuote: '当事人对商标评审委员会的决定不服的，可以自收到通知之日起三十日内向人民法院起诉。',
      notes: ['网上送达的文件，自发出之日起满十五日视为送达（商标法实施条例第十条）；能证明更早收到的，从那天起算。'],
    },
  },
  {
    id: 'trademark-review-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '商标评审决定',
    sign: /^(?!.*罚)(?=.*商标).*(?:复审.{0,4}(?:决定|裁定)|评审|无效)/s,
    period: {
      label: '商标评审决定、裁定起诉期限',
      anchorLabel: '收到通知之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国商标法', '第三十四条'),
      lawQuote: '当事人对商标评审委员会的决定不服的，可以自收到通知之日起三十日内向人民法院起诉。',
    },
  },
  {
    id: 'trademark-review-application-online',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '商标局决定（网上发文）',
    sign: /^(?!.*罚)(?=.*商标).*(?:网上|电子|发文日)/s,
    period: {
      label: '商标复审申请期限',
      anchorLabel: '发文之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国商标法', '第三十四条'),
      lawQuote: '商标注册申请人不服的，可以自收到通知之日起十五日内向商标评审委员会申请复审。',
      notes: ['网上送达的文件，自发出之日起满十五日视为送达（商标法实施条例第十条）；能证明更早收到的，从那天起算。'],
    },
  },
  {
    id: 'trademark-review-application',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '商标局决定',
    sign: /^(?!.*罚).*商标/s,
    isToldByCase: true,
    period: {
      label: '商标复审申请期限',
      anchorLabel: '收到通知之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国商标法', '第三十四条'),
      lawQuote: '商标注册申请人不服的，可以自收到通知之日起十五日内向商标评审委员会申请复审。',
    },
  },
  {
    id: 'patent-infringement-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '专利侵权处理决定',
    sign: /^(?!.*(?:罚|无效|驳回|复审))(?=.*专利).*侵/s,
    isToldByCase: true,
    period: {
      label: '专利侵权处理决定起诉期限',
      anchorLabel: '收到处理通知之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国专利法', '第六十五条'),
      lawQuote: '当事人不服的，可以自收到处理通知之日起十五日内依照《中华人民共和国行政诉讼法》向人民法院起诉',
    },
  },
  {
    id: 'patent-decision',
    anchor: 'admin_act_known',
    rules: ['admin-litigation', 'admin-reconsideration'],
    name: '专利决定',
    sign: /^(?!.*罚).*专利/s,
    isToldByCase: true,
    period: {
      label: '专利决定复审、起诉期限',
      anchorLabel: '收到通知之日',
      amount: 3,
      unit: 'month',
      lawRef: article('中华人民共和国专利法', '第四十一条'),
      lawQuote:
        '专利申请人对国务院专利行政部门驳回申请的决定不服的，可以自收到通知之日起三个月内向国务院专利行政部门请求复审。专利申请人对国务院专利行政部门的复审决定不服的，可以自收到通知之日起三个月内向人民法院起诉。',
    },
  },
  {
    id: 'on-the-spot-fine',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '当场处罚',
    sign: /当场.{0,4}(?:处罚|罚)/,
    also: ['fine-payment'],
    period: { none: '不能直接起诉', law: '行政复议法第二十三条' },
  },
  {
    id: 'reconsideration-first',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '税款争议等须先复议的',
    // Fines for taxes can be fought in court at once.
    sign: /^(?!.*罚).*(?:不予公开|纳税|税务处理)/s,
    period: { none: '不能直接起诉', law: '行政复议法第二十三条' },
  },
  {
    id: 'special-penalty-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '烟草或计量处罚',
    sign: /烟草|计量|检疫|矿山安全|注册会计师/,
    isToldByCase: true,
    also: ['fine-payment'],
    period: {
      label: '行政处罚起诉期限（特别规定）',
      anchorLabel: '接到处罚通知之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国计量法', '第三十一条'),
      lawQuote: '当事人对行政处罚决定不服的，可以在接到处罚通知之日起十五日内向人民法院起诉。',
    },
  },
  {
    id: 'fine-payment',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    isBeside: true,
    name: '有罚款要缴',
    sign: /罚款|处罚|罚.{0,6}[元万]/,
    period: {
      label: '罚款缴纳期限',
      anchorLabel: '收到行政处罚决定书之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国行政处罚法', '第六十七条'),
      lawQuote: '当事人应当自收到行政处罚决定书之日起十五日内，到指定的银行或者通过电子支付系统缴纳罚款。',
      notes: [
        '复议和诉讼期间一般不停止缴纳；到期不缴的，每日按罚款数额的百分之三加处罚款（同法第七十二条、第七十三条）。',
      ],
    },
  },
  {
    id: 'land-ownership-suit',
    anchor: 'admin_act_known',
    rules: ['admin-litigation'],
    name: '土地林地权属决定',
    sign: /权属|确权/,
    isToldByCase: true,
    period: {
      label: '权属处理决定起诉期限',
      anchorLabel: '接到处理决定通知之日',
      amount: 30,
      unit: 'day',
      lawRef: article('中华人民共和国土地管理法', '第十四条'),
      lawQuote: '当事人对有关人民政府的处理决定不服的，可以自接到处理决定通知之日起三十日内，向人民法院起诉。',
    },
  },

  capacityReview('work-capacity-review', 'labor_right_known', ['labor-arbitration-limitation'], true),
  {
    id: 'work-injury-recognition',
    anchor: 'labor_right_known',
    rules: ['labor-arbitration-limitation'],
    isBeside: true,
    name: '工伤',
    sign: /工伤|职业病/,
    isToldByCase: true,
    also: ['work-injury-report'],
    period: {
      label: '工伤认定申请期限（职工）',
      anchorLabel: '事故伤害发生之日或者被诊断、鉴定为职业病之日',
      amount: 1,
      unit: 'year',
      lawRef: article('工伤保险条例', '第十七条', 2),
      lawQuote:
        '用人单位未按前款规定提出工伤认定申请的，工伤职工或者其近亲属、工会组织在事故伤害发生之日或者被诊断、鉴定为职业病之日起1年内，可以直接向用人单位所在地统筹地区社会保险行政部门提出工伤认定申请。',
    },
  },
  {
    id: 'work-injury-report',
    anchor: 'labor_right_known',
    rules: [],
    name: '',
    period: {
      label: '工伤认定申请期限（用人单位）',
      anchorLabel: '事故伤害发生之日或者被诊断、鉴定为职业病之日',
      amount: 30,
      unit: 'day',
      lawRef: article('工伤保险条例', '第十七条', 1),
      lawQuote:
        '职工发生事故伤害或者按照职业病防治法规定被诊断、鉴定为职业病，所在单位应当自事故伤害发生之日或者被诊断、鉴定为职业病之日起30日内，向统筹地区社会保险行政部门提出工伤认定申请。',
    },
  },

  {
    id: 'insurance-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '保险金（寿险除外）',
    // 中国人寿 sells accident insurance too: the five years of life insurance hold only by choice.
    sign: /^(?!.*(?:社会|工伤|养老|失业|生育)保险).*(?:保险|理赔|拒赔|(?:意外|车|财产|责任|健康|医疗|重疾)险)/s,
    isToldByCase: true,
    period: {
      allowsInterruption: true,
      label: '保险金请求权诉讼时效',
      anchorLabel: '知道或者应当知道保险事故发生之日',
      amount: 2,
      unit: 'year',
      lawRef: article('中华人民共和国保险法', '第二十六条'),
      lawQuote:
        '人寿保险以外的其他保险的被保险人或者受益人，向保险人请求赔偿或者给付保险金的诉讼时效期间为二年，自其知道或者应当知道保险事故发生之日起计算。',
    },
  },
  {
    id: 'life-insurance-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '人寿保险金',
    period: {
      allowsInterruption: true,
      label: '人寿保险金请求权诉讼时效',
      anchorLabel: '知道或者应当知道保险事故发生之日',
      amount: 5,
      unit: 'year',
      lawRef: article('中华人民共和国保险法', '第二十六条'),
      lawQuote:
        '人寿保险的被保险人或者受益人向保险人请求给付保险金的诉讼时效期间为五年，自其知道或者应当知道保险事故发生之日起计算。',
    },
  },
  {
    id: 'sea-cargo-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '海上货物运输',
    // 上海上汽 and 上海运通 are companies ashore.
    sign: /(?<!上)海[运上]|提单|承运人.{0,6}船|船.{0,8}货/,
    isToldByCase: true,
    period: {
      label: '海上货物运输索赔时效',
      anchorLabel: '承运人交付或者应当交付货物之日',
      amount: 1,
      unit: 'year',
      lawRef: article('中华人民共和国海商法', '第二百五十七条'),
      lawQuote: '就海上货物运输向承运人要求赔偿的请求权，时效期间为一年，自承运人交付或者应当交付货物之日起计算。',
      notes: ['被认定有责任的人向第三人追偿，时效只有九十日（同条第一款）。'],
    },
  },
  {
    id: 'ship-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '船舶碰撞、救助、租用',
    sign: /船舶?(?:碰撞|触碰|租)|海难救助|租船/,
    isToldByCase: true,
    period: {
      label: '船舶碰撞、海难救助、船舶租用时效',
      anchorLabel: '碰撞发生、救助作业终止或者知道权利被侵害之日',
      amount: 2,
      unit: 'year',
      lawRef: article('中华人民共和国海商法', '第二百六十一条'),
      lawQuote: '有关船舶碰撞的请求权，时效期间为二年，自碰撞事故发生之日起计算',
      notes: [
        '船舶租用和海难救助同样是二年（同法第二百五十九条、第二百六十二条）。发函催讨不中断时效（第二百六十七条）。',
      ],
    },
  },
  {
    id: 'general-average-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '共同海损、海上拖航',
    sign: /共同海损|拖航/,
    isToldByCase: true,
    period: {
      label: '共同海损、海上拖航时效',
      anchorLabel: '理算结束或者知道权利被侵害之日',
      amount: 1,
      unit: 'year',
      lawRef: article('中华人民共和国海商法', '第二百六十三条'),
      lawQuote: '有关共同海损分摊的请求权，时效期间为一年，自理算结束之日起计算。',
      notes: ['海上拖航合同同样是一年（同法第二百六十条）。'],
    },
  },
  {
    id: 'auction-defect-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '拍卖标的瑕疵',
    sign: /拍卖[^。；]{0,20}瑕疵|瑕疵[^。；]{0,20}拍卖/,
    isToldByCase: true,
    period: {
      allowsInterruption: true,
      label: '拍卖标的瑕疵赔偿诉讼时效',
      amount: 1,
      unit: 'year',
      lawRef: article('中华人民共和国拍卖法', '第六十一条', 3),
      lawQuote:
        '因拍卖标的存在瑕疵未声明的，请求赔偿的诉讼时效期间为一年，自当事人知道或者应当知道权利受到损害之日起计算。',
    },
  },
  {
    id: 'legacy-acceptance',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    isBeside: true,
    name: '受遗赠',
    sign: /遗赠(?!扶养)/,
    isToldByCase: true,
    period: {
      label: '接受遗赠的期限',
      anchorLabel: '知道受遗赠之日',
      amount: 60,
      unit: 'day',
      lawRef: { ...article('中华人民共和国民法典', '第一千一百二十四条', 2), articleId: 'civil-code-1124' },
      lawQuote: '受遗赠人应当在知道受遗赠后六十日内，作出接受或者放弃受遗赠的表示；到期没有表示的，视为放弃受遗赠。',
    },
  },
  {
    id: 'lost-share-suit',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '股东失权、合伙人除名',
    sign: /(?<!丧)失权|(?<![解删免排清扣])除名(?![称义誉字单])/,
    isToldByCase: true,
    period: {
      label: '对失权、除名的起诉期限',
      anchorLabel: '接到失权通知、除名通知之日',
      amount: 30,
      unit: 'day',
      lawRef: { ...article('中华人民共和国公司法', '第五十二条', 3), articleId: 'company-law-0052' },
      lawQuote: '股东对失权有异议的，应当自接到失权通知之日起三十日内，向人民法院提起诉讼。',
      notes: ['合伙人被除名的，同样是接到通知之日起三十日（合伙企业法第四十九条）。'],
    },
  },
  {
    id: 'bill-repeated-recourse',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '票据再追索',
    sign: /再追索|(?:汇|本|商|银|支)票.{0,12}(?:已清偿|清偿后|赔给)/,
    period: {
      label: '票据再追索权期限',
      anchorLabel: '清偿日或者被提起诉讼之日',
      amount: 3,
      unit: 'month',
      lawRef: BILLS,
      lawQuote: '（四）持票人对前手的再追索权，自清偿日或者被提起诉讼之日起三个月。',
    },
  },
  {
    id: 'cheque-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '支票',
    sign: /支票/,
    also: ['cheque-presentation'],
    period: {
      label: '对支票出票人的权利期限',
      anchorLabel: '支票出票日',
      amount: 6,
      unit: 'month',
      lawRef: BILLS,
      lawQuote: '（二）持票人对支票出票人的权利，自出票日起六个月；',
    },
  },
  {
    id: 'cheque-presentation',
    anchor: 'claim_known',
    rules: [],
    name: '',
    period: {
      label: '支票提示付款期限',
      anchorLabel: '支票出票日',
      amount: 10,
      unit: 'day',
      lawRef: article('中华人民共和国票据法', '第九十一条'),
      lawQuote: '支票的持票人应当自出票日起十日内提示付款；异地使用的支票，其提示付款的期限由中国人民银行另行规定。',
    },
  },
  {
    id: 'bill-recourse-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '票据被拒付',
    sign: /汇票|本票|商票|银票|票据|承兑/,
    isToldByCase: true,
    also: ['bill-refusal-notice'],
    period: {
      label: '对前手的票据追索权期限',
      anchorLabel: '被拒绝承兑或者被拒绝付款之日',
      amount: 6,
      unit: 'month',
      lawRef: BILLS,
      lawQuote: '（三）持票人对前手的追索权，自被拒绝承兑或者被拒绝付款之日起六个月；',
      notes: ['对汇票的出票人和承兑人为二年，自票据到期日起算（同条第一项）。'],
    },
  },
  {
    id: 'bill-refusal-notice',
    anchor: 'claim_known',
    rules: [],
    name: '',
    period: {
      label: '书面通知前手拒付事由',
      anchorLabel: '收到拒绝证明之日',
      amount: 3,
      unit: 'day',
      lawRef: article('中华人民共和国票据法', '第六十六条'),
      lawQuote: '持票人应当自收到被拒绝承兑或者被拒绝付款的有关证明之日起三日内，将被拒绝事由书面通知其前手',
      notes: ['逾期通知仍可以追索，但要赔偿因此造成的损失，以汇票金额为限（同条第二款）。'],
    },
  },
  {
    id: 'bill-acceptor-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '票据出票人、承兑人',
    period: {
      label: '对票据出票人、承兑人的权利期限',
      anchorLabel: '票据到期日',
      amount: 2,
      unit: 'year',
      lawRef: BILLS,
      lawQuote: '（一）持票人对票据的出票人和承兑人的权利，自票据到期日起二年。见票即付的汇票、本票，自出票日起二年；',
    },
  },
  {
    id: 'product-defect-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '产品缺陷',
    sign: /产品(?:缺陷|质量|责任)/,
    isToldByCase: true,
    period: {
      allowsInterruption: true,
      label: '产品缺陷赔偿诉讼时效',
      anchorLabel: '知道或者应当知道权益受到损害之日',
      amount: 2,
      unit: 'year',
      lawRef: article('中华人民共和国产品质量法', '第四十五条'),
      lawQuote: '因产品存在缺陷造成损害要求赔偿的诉讼时效期间为二年，自当事人知道或者应当知道其权益受到损害时起计算。',
    },
  },
  {
    id: 'air-transport-limitation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '航空运输',
    sign: /航空|空运|航班/,
    period: {
      allowsInterruption: true,
      label: '航空运输诉讼时效',
      anchorLabel: '航空器到达或者应当到达目的地点之日',
      amount: 2,
      unit: 'year',
      lawRef: article('中华人民共和国民用航空法', '第一百三十五条'),
      lawQuote: '航空运输的诉讼时效期间为二年，自民用航空器到达目的地点、应当到达目的地点或者运输终止之日起计算。',
    },
  },
  {
    id: 'guarantee-period',
    anchor: 'claim_known',
    isBeside: true,
    rules: ['civil-limitation'],
    name: '另有保证人',
    sign: /保证(?:人|责任|期间|合同)|担保人/,
    isToldByCase: true,
    period: {
      label: '保证期间',
      anchorLabel: '主债务履行期限届满之日',
      amount: 6,
      unit: 'month',
      lawRef: { ...article('中华人民共和国民法典', '第六百九十二条'), articleId: 'civil-code-0692' },
      lawQuote:
        '债权人与保证人可以约定保证期间，但是约定的保证期间早于主债务履行期限或者与主债务履行期限同时届满的，视为没有约定；没有约定或者约定不明确的，保证期间为主债务履行期限届满之日起六个月。',
      notes: ['这里按填写的日期推算；它若不是主债务到期的那一天，请把这条期限改到正确的日期。'],
    },
  },
  {
    id: 'construction-priority',
    anchor: 'claim_known',
    isBeside: true,
    rules: ['civil-limitation'],
    name: '工程款优先受偿权',
    sign: /工程(?:价)?款|建设工程|施工合同/,
    isToldByCase: true,
    period: {
      label: '建设工程价款优先受偿权期限',
      anchorLabel: '发包人应当给付建设工程价款之日',
      amount: 18,
      unit: 'month',
      lawRef: article('最高人民法院关于审理建设工程施工合同纠纷案件适用法律问题的解释（一）', '第四十一条'),
      lawQuote:
        '承包人应当在合理期限内行使建设工程价款优先受偿权，但最长不得超过十八个月，自发包人应当给付建设工程价款之日起算。',
    },
  },
  {
    id: 'mistake-rescission',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '因重大误解撤销合同',
    sign: /重大误解/,
    period: {
      label: '撤销权期限（重大误解）',
      anchorLabel: '知道或者应当知道撤销事由之日',
      amount: 90,
      unit: 'day',
      lawRef: { ...article('中华人民共和国民法典', '第一百五十二条'), articleId: 'civil-code-0152' },
      lawQuote: RESCISSION_QUOTE,
    },
  },
  {
    id: 'creditors-resolution',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '撤销债权人会议决议',
    sign: /债权人会议.{0,12}决议|决议.{0,6}债权人会议/,
    period: {
      label: '撤销债权人会议决议期限',
      anchorLabel: '债权人会议作出决议之日',
      amount: 15,
      unit: 'day',
      lawRef: article('中华人民共和国企业破产法', '第六十四条', 2),
      lawQuote:
        '债权人认为债权人会议的决议违反法律规定，损害其利益的，可以自债权人会议作出决议之日起十五日内，请求人民法院裁定撤销该决议，责令债权人会议依法重新作出决议。',
    },
  },
  {
    id: 'bankruptcy-claim-suit',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    isBeside: true,
    name: '对破产债权表有异议',
    sign: /债权表|债权人会议|管理人.{0,12}(?:不予?确认|不予?认定|核减)/,
    period: {
      label: '破产债权确认诉讼起诉期限',
      anchorLabel: '债权人会议核查结束之日',
      amount: 15,
      unit: 'day',
      lawRef: article('最高人民法院关于适用《中华人民共和国企业破产法》若干问题的规定（三）', '第八条'),
      lawQuote:
        '经管理人解释或调整后，异议人仍然不服的，或者管理人不予解释或调整的，异议人应当在债权人会议核查结束后十五日内向人民法院提起债权确认的诉讼。',
    },
  },
  {
    id: 'company-resolution',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '撤销公司决议',
    sign: /决议/,
    isToldByCase: true,
    also: ['share-buyback'],
    period: {
      label: '撤销公司决议期限',
      anchorLabel: '决议作出之日',
      amount: 60,
      unit: 'day',
      lawRef: { ...article('中华人民共和国公司法', '第二十六条'), articleId: 'company-law-0026' },
      lawQuote: '股东自决议作出之日起六十日内，可以请求人民法院撤销。',
      notes: [
        '到会的股东从决议作出之日起算，不从收到文件之日；未被通知参加的，自知道或者应当知道之日起算（同条第二款）。',
      ],
    },
  },
  {
    id: 'share-buyback',
    anchor: 'claim_known',
    rules: [],
    name: '',
    period: {
      label: '异议股东请求收购股权的起诉期限',
      anchorLabel: '股东会决议作出之日',
      amount: 90,
      unit: 'day',
      lawRef: { ...article('中华人民共和国公司法', '第八十九条', 2), articleId: 'company-law-0089' },
      lawQuote:
        '自股东会决议作出之日起六十日内，股东与公司不能达成股权收购协议的，股东可以自股东会决议作出之日起九十日内向人民法院提起诉讼。',
      notes: ['只有对分红、合并分立、转让主要财产、公司存续的决议投了反对票的股东可以请求；不适用可以删除。'],
    },
  },
  {
    id: 'third-party-revocation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '第三人撤销之诉',
    sign: /第三人撤销/,
    isToldByCase: true,
    period: {
      label: '第三人撤销之诉起诉期限',
      anchorLabel: '知道或者应当知道民事权益受到损害之日',
      amount: 6,
      unit: 'month',
      lawRef: article(CIVIL_INTERPRETATION, '第二百九十条'),
      lawQuote:
        '第三人对已经发生法律效力的判决、裁定、调解书提起撤销之诉的，应当自知道或者应当知道其民事权益受到损害之日起六个月内',
    },
  },
  {
    id: 'state-compensation',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '国家赔偿',
    sign: /国家赔偿/,
    isToldByCase: true,
    period: {
      label: '国家赔偿请求时效',
      anchorLabel: '知道或者应当知道职权行为侵权之日',
      amount: 2,
      unit: 'year',
      lawRef: article('中华人民共和国国家赔偿法', '第三十九条', 1),
      lawQuote:
        '赔偿请求人请求国家赔偿的时效为两年，自其知道或者应当知道国家机关及其工作人员行使职权时的行为侵犯其人身权、财产权之日起计算',
    },
  },
  {
    id: 'contract-termination',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    isBeside: true,
    name: '解除合同',
    sign: /解除(?!劳动)/,
    period: {
      label: '解除权期限',
      anchorLabel: '知道或者应当知道解除事由之日',
      amount: 1,
      unit: 'year',
      lawRef: { ...article('中华人民共和国民法典', '第五百六十四条', 2), articleId: 'civil-code-0564' },
      lawQuote:
        '法律没有规定或者当事人没有约定解除权行使期限，自解除权人知道或者应当知道解除事由之日起一年内不行使，或者经对方催告后在合理期限内不行使的，该权利消灭。',
    },
  },
  {
    id: 'contract-rescission',
    anchor: 'claim_known',
    rules: ['civil-limitation'],
    name: '撤销合同、赠与、婚姻',
    sign: /撤销(?!登记)|胁迫|欺诈|显失公平/,
    // Who was deceived may claim damages without rescinding anything.
    unless: /^(?!.*撤销)/s,
    period: {
      label: '撤销权期限',
      anchorLabel: '知道或者应当知道撤销事由之日',
      amount: 1,
      unit: 'year',
      lawRef: { ...article('中华人民共和国民法典', '第一百五十二条'), articleId: 'civil-code-0152' },
      lawQuote: RESCISSION_QUOTE,
      notes: [
        '债权人撤销权、撤销赠与、撤销婚姻同样是一年（民法典第五百四十一条、第六百六十三条、第一千零五十二条、第一千零五十三条）。',
      ],
    },
  },
]
