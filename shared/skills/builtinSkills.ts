// The calculators that ship with the program. Amounts that the law fixes are part of their formulas; what changes by year
// or province is asked of the user.

import {
  delayInterestCalculator,
  lendingCapCalculator,
  lprInterestCalculator,
  penaltyCalculator,
} from './claimCalculators'
import { childSupportCalculator, personalInjuryCalculator, workInjuryCalculator } from './compensationCalculators'
import {
  courtFeeCalculator,
  executionFeeCalculator,
  lawyerFeeCalculator,
  preservationFeeCalculator,
} from './costCalculators'
import { defineCalculator } from './defineCalculator'
import type { CalculatorSkill } from './skills'

const deadlineCalculator = defineCalculator({
  id: 'calc-deadline',
  name: '期限与日期推算',
  summary: '按民事诉讼法的期间规则算届满日，休假日另行提示。',
  scene: ['诉讼程序'],
  lawRefs: ['中华人民共和国民事诉讼法-0085'],
  body: {
    explain:
      '民事诉讼法第八十五条：期间开始的时和日不计算在期间内；期间届满的最后一日是法定休假日的，以休假日后的第一日为届满日；期间不包括在途时间。',
    inputs: [
      { name: 'startDate', label: '起算日', type: 'date', required: true, hint: '如判决书、裁定书送达日' },
      { name: 'length', label: '期间长度', type: 'integer', required: true },
      {
        name: 'unit',
        label: '期间单位',
        type: 'enum',
        required: true,
        default: 'day',
        options: [
          { value: 'day', label: '日' },
          { value: 'month', label: '月' },
          { value: 'year', label: '年' },
        ],
      },
    ],
    outputs: [
      {
        name: 'due',
        label: '届满日',
        formula: { kind: 'builtin', fn: 'deadline_add' },
        explain: '起算日不计入，自次日起算。',
      },
    ],
  },
})

/** In the order of the list, which also decides what a case folder is recommended first. */
export const BUILTIN_SKILLS: readonly CalculatorSkill[] = [
  courtFeeCalculator,
  preservationFeeCalculator,
  executionFeeCalculator,
  delayInterestCalculator,
  lprInterestCalculator,
  lendingCapCalculator,
  penaltyCalculator,
  lawyerFeeCalculator,
  workInjuryCalculator,
  personalInjuryCalculator,
  childSupportCalculator,
  deadlineCalculator,
]

export const BUILTIN_SKILL_IDS: ReadonlySet<string> = new Set(BUILTIN_SKILLS.map(({ id }) => id))
