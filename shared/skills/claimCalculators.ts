// What may be claimed on top of a debt: interest, and a contractual penalty.

import { defineCalculator, div, intermediate, larger, moneyInput, mul, output, smaller, sub } from './defineCalculator'
import type { FormulaNode } from './formula'
import type { CalculatorInput } from './skills'

/**
 * The rate is per day and a plain fraction, so nothing is divided by 100 or 365: 100,000 over 30
 * days gives 100,000 × 0.000175 × 30 = 525.
 */
export const delayInterestCalculator = defineCalculator({
  id: 'calc-delay-interest',
  name: '迟延履行加倍利息',
  summary: '按日万分之一点七五算加倍部分债务利息。',
  scene: ['执行'],
  lawRefs: ['最高人民法院关于执行程序中计算迟延履行期间的债务利息适用法律若干问题的解释-0001'],
  body: {
    explain:
      '加倍部分债务利息 = 尚未清偿的金钱债务（不含一般债务利息）× 日万分之一点七五 × 迟延履行期间。一般债务利息按生效法律文书确定的方法另算，不在本计算器内。',
    inputs: [
      moneyInput('principal', '尚未清偿的金钱债务', { hint: '不含生效法律文书确定的一般债务利息' }),
      daysInput('迟延履行天数'),
    ],
    outputs: [
      output(
        'interest',
        '加倍部分债务利息',
        '元',
        mul(mul('principal', 0.000175), 'days'),
        '债务本金 × 0.0175%/日 × 迟延天数，日万分之一点七五是司法解释第一条的固定值，不随 LPR 变动。',
      ),
    ],
  },
})

/**
 * The rate is entered in percent: 100,000 at 3.1 for 73 days gives 100,000 × 0.031 × 0.2 = 620.
 */
export const lprInterestCalculator = defineCalculator({
  id: 'calc-lpr-interest',
  name: 'LPR 利息计算',
  summary: '按年利率与实际天数算利息，LPR 当期值由你填。',
  scene: ['民商事'],
  lawRefs: ['最高人民法院关于审理民间借贷案件适用法律若干问题的规定-0025'],
  body: {
    explain:
      '利息 = 本金 × 年利率 × 天数 ÷ 365。一年期贷款市场报价利率（LPR）每月 20 日由全国银行间同业拆借中心发布，是会变的数，所以由你填当期值，应用不内置。',
    inputs: [
      moneyInput('principal', '本金'),
      rateInput('annualRate', '年利率', '填当期一年期 LPR 或合同约定利率，如 3.1'),
      daysInput('计息天数'),
    ],
    outputs: [output('interest', '利息', '元', simpleInterest('annualRate'), '本金 × 年利率 ÷ 365 × 天数，按单利计。')],
  },
})

/**
 * `protectedRate` reads `cap`, so the order of the lets matters: a let sees only those before it.
 * With an LPR of 3.1 and 15 agreed, the cap is 12.4, the protected rate 12.4 and the excess 2.6
 * points; on 100,000 over 365 days that makes 12,400 and 2,600. With 10 agreed, the protected rate
 * is 10 and the excess 0. It can't fall below 0, as the protected rate is never above the agreed
 * one.
 */
export const lendingCapCalculator = defineCalculator({
  id: 'calc-private-lending-cap',
  name: '民间借贷利率上限',
  summary: '按合同成立时一年期 LPR 四倍算受保护的利息上限。',
  scene: ['民商事'],
  lawRefs: [
    '最高人民法院关于审理民间借贷案件适用法律若干问题的规定-0025',
    '最高人民法院关于审理民间借贷案件适用法律若干问题的规定-0028',
  ],
  body: {
    explain:
      '第二十五条：约定利率超过合同成立时一年期 LPR 四倍的部分不受保护。第二十八条：逾期利率同样以四倍为限。注意用的是**合同成立时**的 LPR，不是起诉时的。例外：2020 年 8 月 20 日之前成立的借款，自该日起的利息以**起诉时**一年期 LPR 的四倍为限（第三十一条），算这一段请填起诉时的 LPR。',
    inputs: [
      moneyInput('principal', '本金'),
      rateInput('lpr', '合同成立时一年期 LPR', '如 3.1'),
      rateInput('agreedRate', '约定年利率'),
      daysInput('计息天数'),
    ],
    lets: [
      intermediate('cap', '受保护年利率上限', mul('lpr', 4)),
      intermediate('protectedRate', '实际受保护年利率', smaller('agreedRate', 'cap')),
    ],
    outputs: [
      output('cap', '受保护年利率上限', '%', 'cap', '合同成立时一年期 LPR 的四倍（第二十五条）。'),
      output(
        'protectedInterest',
        '受保护利息',
        '元',
        simpleInterest('protectedRate'),
        '按约定利率与四倍上限中较低者计算的利息。',
      ),
      output(
        'excessInterest',
        '超出部分（不受保护）',
        '元',
        simpleInterest(sub('agreedRate', 'protectedRate')),
        '约定利率高出四倍上限的那部分对应的利息，法院不予支持。',
      ),
    ],
  },
})

/**
 * A loss of 10,000 puts the line at 13,000: a penalty of 15,000 exceeds it by 2,000, while one of
 * 12,000 would give -1,000 and is raised to 0.
 */
export const penaltyCalculator = defineCalculator({
  id: 'calc-penalty-adjust',
  name: '违约金调整参考',
  summary: '按损失 130% 的参考线看约定违约金是否可能被认定过高。',
  scene: ['民商事'],
  lawRefs: [
    '最高人民法院关于适用《中华人民共和国民法典》合同编通则若干问题的解释-0065',
    '最高人民法院关于适用《中华人民共和国民法典》合同编通则若干问题的解释-0064',
  ],
  body: {
    explain:
      '合同编通则解释第六十五条：约定的违约金超过造成损失的百分之三十的，人民法院一般可以认定为过分高于造成的损失。这是**一般可以**，不是必然——法院还要兼顾合同主体、交易类型、履行情况、过错程度等因素，所以这里算的是参考线不是判决结果。',
    inputs: [moneyInput('loss', '违约造成的损失'), moneyInput('penalty', '约定违约金')],
    lets: [intermediate('line', '参考线（损失的 130%）', mul('loss', 1.3))],
    outputs: [
      output('line', '过高参考线', '元', 'line', '损失 × 130%。超过这条线的，一般可以主张过分高于损失。'),
      output(
        'excess',
        '超出参考线金额',
        '元',
        larger(0, sub('penalty', 'line')),
        '约定违约金减参考线，不足为 0。减少到多少由法院衡量，第六十四条要求主张过高的一方承担举证责任。',
      ),
    ],
  },
})

/** On the principal, for the days given, on a year of 365 days. The rate is in percent. */
function simpleInterest(annualRate: string | FormulaNode): FormulaNode {
  // The names are fixed here, so a calculator that uses this must declare inputs called
  // `principal` and `days`.
  return mul(mul('principal', div(annualRate, 100)), div('days', 365))
}

/**
 * The name `days` is what the formulas above read; the label alone varies. These helpers must stay
 * function declarations, because the calculators call them while the module loads, before a const
 * down here would have its value.
 */
function daysInput(label: string): CalculatorInput {
  return { name: 'days', label, type: 'integer', unit: '天', required: true }
}

function rateInput(name: string, label: string, hint?: string): CalculatorInput {
  // The value stays in percent, 3.1 and not 0.031, and the formulas do the dividing. Without a
  // hint the member is left out altogether instead of being set to undefined.
  return { name, label, type: 'percent', unit: '%', required: true, ...(hint && { hint }) }
}
