// What a case costs: the fees of the court, and the lawyer's.

import {
  add,
  bracket,
  choose,
  compare,
  defineCalculator,
  intermediate,
  is,
  larger,
  moneyInput,
  mul,
  output,
  smaller,
  sub,
  table,
} from './defineCalculator'
import type { BracketTier } from './formula'

/** For property cases: article 13 (1) of 诉讼费用交纳办法. Up to 10,000 元 the base of 50 元 is all. */
const COURT_FEE_TIERS: readonly BracketTier[] = [
  { upTo: 10_000, rate: 0 },
  { upTo: 100_000, rate: 0.025 },
  { upTo: 200_000, rate: 0.02 },
  { upTo: 500_000, rate: 0.015 },
  { upTo: 1_000_000, rate: 0.01 },
  { upTo: 2_000_000, rate: 0.009 },
  { upTo: 5_000_000, rate: 0.008 },
  { upTo: 10_000_000, rate: 0.007 },
  { upTo: 20_000_000, rate: 0.006 },
  { upTo: null, rate: 0.005 },
]

/** For damages in cases about rights of personality: article 13 (2), on top of the fee for the case. */
const PERSONALITY_DAMAGES_TIERS: readonly BracketTier[] = [
  { upTo: 50_000, rate: 0 },
  { upTo: 100_000, rate: 0.01 },
  { upTo: null, rate: 0.005 },
]

/** Article 14 (1), item 2. */
const EXECUTION_FEE_TIERS: readonly BracketTier[] = [
  { upTo: 10_000, rate: 0 },
  { upTo: 500_000, rate: 0.015 },
  { upTo: 5_000_000, rate: 0.01 },
  { upTo: 10_000_000, rate: 0.005 },
  { upTo: null, rate: 0.001 },
]

/** Article 14 (2). */
const PRESERVATION_FEE_TIERS: readonly BracketTier[] = [
  { upTo: 1_000, rate: 0 },
  { upTo: 100_000, rate: 0.01 },
  { upTo: null, rate: 0.005 },
]

/** 司发通〔2021〕87号. Before it the cap was 30 % of the whole. */
const CONTINGENCY_FEE_TIERS: readonly BracketTier[] = [
  { upTo: 1_000_000, rate: 0.18 },
  { upTo: 5_000_000, rate: 0.15 },
  { upTo: 10_000_000, rate: 0.12 },
  { upTo: 50_000_000, rate: 0.09 },
  { upTo: null, rate: 0.06 },
]

/** Each province sets the fee for a case, within these bounds of article 13 (2) and (3). */
const pieceFee = (least: number, most: number) => smaller(larger('pieceFee', least), most)

/**
 * A formula tree, not an amount: it is worked out later from the user's input. It serves both as
 * the fee for property cases and as one branch of the fee for intellectual property. For 150,000
 * it gives 50 + 90,000 × 0.025 + 50,000 × 0.02 = 3,300.
 */
const PROPERTY_FEE = bracket('amount', 50, COURT_FEE_TIERS)
/**
 * The comparison keeps the second part from going below zero: without it, property of 100,000
 * would take 500 off the fee. With 500,000 and a piece fee of 300 the sum is 300 + 300,000 × 0.005
 * = 1,800.
 */
const DIVORCE_FEE = add(
  pieceFee(50, 300),
  choose(compare('amount', 'gt', 200_000), mul(sub('amount', 200_000), 0.005), 0),
)
/**
 * The scale starts from 0 because the piece fee already is the base. Damages of 80,000 with a
 * piece fee of 300 give 300 + 30,000 × 0.01 = 600.
 */
const PERSONALITY_FEE = add(pieceFee(100, 500), bracket('amount', 0, PERSONALITY_DAMAGES_TIERS))
/**
 * The two fees exclude each other: any amount above 0 is charged by the property scale alone.
 * Without an amount the piece fee counts, and the preset of 300 is lifted to the lower bound of
 * 500.
 */
const IP_FEE = choose(compare('amount', 'gt', 0), PROPERTY_FEE, pieceFee(500, 1000))
/**
 * The amount plays no part here. The preset piece fee of 300 is brought down to the upper bound of
 * 100.
 */
const OTHER_FEE = pieceFee(50, 100)

/**
 * The reduce builds a chain of choices from the inside out, with the property fee as the last
 * resort. Property therefore has no entry of its own, and a case type added to the options but not
 * to this list would be charged as property. The order of the entries doesn't matter, since a case
 * has one type. Simple procedure and settlement are values of a single input, so the fee is halved
 * at most once: a property claim of 150,000 that is settled costs 3,300 × 0.5 = 1,650, and a labor
 * case 5 instead of 10.
 */
export const courtFeeCalculator = defineCalculator({
  id: 'calc-court-fee',
  name: '诉讼费计算',
  summary: '按《诉讼费用交纳办法》算案件受理费，含财产、离婚、劳动争议。',
  scene: ['民商事', '婚姻家庭', '劳动'],
  lawRefs: ['诉讼费用交纳办法-0013', '诉讼费用交纳办法-0015', '诉讼费用交纳办法-0016'],
  body: {
    explain:
      '案件受理费按《诉讼费用交纳办法》第十三条分段累计。调解、撤诉与适用简易程序各自减半（第十五、十六条），实务中不重复减半，这里按减半一次计。',
    inputs: [
      {
        name: 'caseType',
        label: '案件类型',
        type: 'enum',
        required: true,
        default: 'property',
        options: [
          { value: 'property', label: '财产案件' },
          { value: 'divorce', label: '离婚案件' },
          { value: 'labor', label: '劳动争议' },
          { value: 'ip', label: '知识产权' },
          { value: 'personality', label: '人格权案件' },
          { value: 'other', label: '其他非财产案件' },
        ],
        hint: '默认按财产案件算；离婚、劳动争议这些请改成对应类别，收费标准不同',
      },
      moneyInput('amount', '诉讼请求金额', {
        required: false,
        hint: '离婚案件填需要分割的财产总额；名誉权等人格权案件填损害赔偿金额；其他非财产案件不用填',
      }),
      moneyInput('pieceFee', '非财产案件件数费', {
        required: false,
        default: 300,
        hint: '法条给的是幅度，由各省在幅度内定：离婚 50–300、人格权 100–500、其他非财产 50–100、知识产权无争议金额 500–1000，超出幅度的按幅度算。财产案件不用填',
      }),
      {
        name: 'closing',
        label: '结案方式',
        type: 'enum',
        required: true,
        default: 'normal',
        options: [
          { value: 'normal', label: '普通程序判决' },
          { value: 'simple', label: '简易程序' },
          { value: 'settled', label: '调解或撤诉' },
        ],
      },
    ],
    lets: [
      intermediate(
        'baseFee',
        '减半前受理费',
        [
          { type: 'divorce', fee: DIVORCE_FEE },
          { type: 'labor', fee: 10 },
          { type: 'ip', fee: IP_FEE },
          { type: 'personality', fee: PERSONALITY_FEE },
          { type: 'other', fee: OTHER_FEE },
        ].reduce((otherwise, { type, fee }) => choose(is('caseType', type), fee, otherwise), PROPERTY_FEE),
      ),
      intermediate('discount', '减半系数', table('closing', { normal: 1, simple: 0.5, settled: 0.5 })),
    ],
    outputs: [
      output(
        'fee',
        '案件受理费',
        '元',
        mul('baseFee', 'discount'),
        '财产案件按第十三条第（一）项分段累计：1 万元以内每件 50 元，超出部分按所在档位比例逐段相加。人格权案件在件数费之外，损害赔偿 5 万元至 10 万元的部分加 1%、超过 10 万元的部分加 0.5%（第（二）项）；其他非财产案件每件 50 至 100 元；知识产权案件没有争议金额的，每件 500 至 1000 元（第（三）项）。简易程序、调解或撤诉的减半（第十五、十六条）。',
      ),
    ],
  },
})

/**
 * The cap applies to the finished sum, base of 30 included. An amount of 500,000 gives 30 + 99,000
 * × 0.01 + 400,000 × 0.005 = 3,020. The cap is reached at 896,000, and from there on the result
 * stays at 5,000. An amount of 0 falls in the first tier, whose rate is 0, and leaves the base.
 */
export const preservationFeeCalculator = defineCalculator({
  id: 'calc-preservation-fee',
  name: '保全费计算',
  summary: '按实际保全财产数额算申请费，封顶 5000 元。',
  scene: ['民商事'],
  lawRefs: ['诉讼费用交纳办法-0014'],
  body: {
    explain:
      '《诉讼费用交纳办法》第十四条第（二）项：不超过 1000 元或不涉及财产数额的每件 30 元；1000 元至 10 万元的部分按 1%；超过 10 万元的部分按 0.5%；总额最多不超过 5000 元。',
    inputs: [moneyInput('amount', '实际保全财产数额', { hint: '不涉及财产数额的填 0，按每件 30 元计' })],
    outputs: [
      output(
        'fee',
        '保全申请费',
        '元',
        smaller(bracket('amount', 30, PRESERVATION_FEE_TIERS), 5_000),
        '按实际保全数额分段累计后与 5000 元取小者——第十四条第（二）项的封顶是硬上限。',
      ),
    ],
  },
})

/**
 * Unlike the preservation fee this one has no cap; only the rates fall. For 1,000,000 it is 50 +
 * 490,000 × 0.015 + 500,000 × 0.01 = 12,400. Amounts up to 10,000, zero included, give the base of
 * 50.
 */
export const executionFeeCalculator = defineCalculator({
  id: 'calc-execution-fee',
  name: '执行申请费计算',
  summary: '按执行金额算申请执行费，没有执行金额的为幅度收费。',
  scene: ['执行'],
  lawRefs: ['诉讼费用交纳办法-0014'],
  body: {
    explain:
      '《诉讼费用交纳办法》第十四条第（一）项第 2 目：不超过 1 万元的每件 50 元；1 万至 50 万按 1.5%；50 万至 500 万按 1%；500 万至 1000 万按 0.5%；超过 1000 万按 0.1%。没有执行金额或价额的，每件 50 元至 500 元（幅度收费，本计算器不猜）。',
    inputs: [moneyInput('amount', '执行金额或价额')],
    outputs: [
      output(
        'fee',
        '申请执行费',
        '元',
        bracket('amount', 50, EXECUTION_FEE_TIERS),
        '按执行金额分段累计，1 万元以内每件 50 元。',
      ),
    ],
  },
})

/**
 * The inputs of both modes are optional because a user fills in those of one mode. The result of
 * the other mode is 0, and since a choice evaluates just the branch it takes, that mode's inputs
 * aren't read. A recovered amount of 3,000,000 gives a cap of 1,000,000 × 0.18 + 2,000,000 × 0.15
 * = 480,000. The hours are a number rather than an integer, so 12.5 hours at 2,000 make 25,000.
 */
export const lawyerFeeCalculator = defineCalculator({
  id: 'calc-lawyer-fee',
  name: '律师费（风险代理与计时）',
  summary: '算计时收费总额与风险代理收费上限。',
  scene: ['民商事', '执业'],
  lawRefs: ['司发通〔2021〕87号'],
  body: {
    explain:
      '风险代理最高收费金额按标的额分段累计（司发通〔2021〕87号）。该通知不在本地法库，约定收费前请核对官方发布的原文。**刑事诉讼、行政诉讼、国家赔偿、群体性诉讼、婚姻继承，以及请求给予社会保险待遇、最低生活保障、赡养费、抚养费、扶养费、抚恤金、救济金、工伤赔偿、劳动报酬的案件，不得约定风险代理。****按标的额比例的政府指导价由各省价格主管部门另行制定，各省不同，应用不内置**——要用本省标准请查本省发改委（价格局）与司法厅的收费文件。',
    inputs: [
      {
        name: 'mode',
        label: '收费方式',
        type: 'enum',
        required: true,
        default: 'hourly',
        options: [
          { value: 'hourly', label: '计时收费' },
          { value: 'contingency', label: '风险代理' },
        ],
      },
      moneyInput('hourlyRate', '小时费率', { unit: '元/小时', required: false }),
      { name: 'hours', label: '工作小时数', type: 'number', unit: '小时', required: false },
      moneyInput('amount', '最终实现的标的额', {
        required: false,
        hint: '风险代理的上限按最终实现的债权或者减免的债务金额算，不按合同约定的标的额',
      }),
    ],
    outputs: [
      output(
        'hourlyTotal',
        '计时收费总额',
        '元',
        choose(is('mode', 'hourly'), mul('hourlyRate', 'hours'), 0),
        '小时费率 × 工作小时数。计时收费标准由律所与委托人在政府指导价幅度内协商。',
      ),
      output(
        'contingencyCap',
        '风险代理收费上限',
        '元',
        choose(is('mode', 'contingency'), bracket('amount', 0, CONTINGENCY_FEE_TIERS), 0),
        '按最终实现的标的额分段累计：100 万元以内的部分 18%，100 万至 500 万元 15%，500 万至 1000 万元 12%，1000 万至 5000 万元 9%，超过 5000 万元 6%。依据司发通〔2021〕87号，请核对原文。',
      ),
    ],
  },
})
