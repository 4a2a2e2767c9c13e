// What is due to an injured worker, to the victim of a tort and to a child.

import {
  choose,
  compare,
  defineCalculator,
  intermediate,
  is,
  moneyInput,
  mul,
  output,
  sub,
  table,
} from './defineCalculator'

/**
 * The position in the list gives the level, so the order matters: '三' at index 2 becomes value '3'
 * with the label 三级. The values are texts because the tables below are looked up by text key. The
 * coefficient is derived from the same values, for example (11 - 3) / 10 = 0.8, so a change here
 * also changes that table.
 */
const DISABILITY_LEVEL_OPTIONS = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十'].map((numeral, index) => ({
  value: String(index + 1),
  label: `${numeral}级`,
}))

/** Months of wage, by level: articles 35 to 37 of 工伤保险条例. */
const INJURY_SUBSIDY_MONTHS = { 1: 27, 2: 25, 3: 23, 4: 21, 5: 18, 6: 16, 7: 13, 8: 11, 9: 9, 10: 7 }

/** Shares of the wage, by level: articles 35 and 36. */
const INJURY_ALLOWANCE_RATE = { 1: 0.9, 2: 0.85, 3: 0.8, 4: 0.75, 5: 0.7, 6: 0.6 }

/** From 1 at the first level to 0.1 at the tenth. The courts' custom, not a provision. */
const DISABILITY_COEFFICIENT = Object.fromEntries(
  DISABILITY_LEVEL_OPTIONS.map(({ value }) => [value, (11 - Number(value)) / 10]),
)

/**
 * Both results look up the level and multiply by the wage. The table of months holds all ten
 * levels and has no fallback, while the table of rates stops at level 6 and gives 0 for levels 7
 * to 10 instead of an error. At level 5 with a wage of 8,000 the subsidy is 18 × 8,000 = 144,000
 * and the allowance 0.7 × 8,000 = 5,600 a month. The wage counts as entered: its limits of 60% and
 * 300% stand in the hint alone.
 */
export const workInjuryCalculator = defineCalculator({
  id: 'calc-work-injury',
  name: '工伤赔偿计算',
  summary: '按伤残等级算一次性伤残补助金与伤残津贴。',
  scene: ['劳动'],
  lawRefs: ['工伤保险条例-0035', '工伤保险条例-0036', '工伤保险条例-0037'],
  body: {
    explain:
      '一次性伤残补助金按本人工资的月数计（一级 27 个月递减至十级 7 个月）；一至六级另有按月伤残津贴。**一次性工伤医疗补助金与一次性伤残就业补助金的标准由省、自治区、直辖市规定**（第三十六、三十七条），各省不同，应用不内置。',
    inputs: [
      { name: 'level', label: '伤残等级', type: 'enum', required: true, options: DISABILITY_LEVEL_OPTIONS },
      moneyInput('wage', '本人工资', {
        unit: '元/月',
        hint: '受伤前 12 个月平均月缴费工资；高于统筹地区职工平均工资 300% 的填 300%，低于 60% 的填 60%（第六十四条）',
      }),
    ],
    outputs: [
      output(
        'subsidy',
        '一次性伤残补助金',
        '元',
        mul(table('level', INJURY_SUBSIDY_MONTHS), 'wage'),
        '本人工资 × 对应月数（第三十五至三十七条：一级 27、二级 25、三级 23、四级 21、五级 18、六级 16、七级 13、八级 11、九级 9、十级 7 个月）。',
      ),
      output(
        'allowance',
        '按月伤残津贴',
        '元/月',
        mul(table('level', INJURY_ALLOWANCE_RATE, 0), 'wage'),
        '一至四级从工伤保险基金按月支付（90%/85%/80%/75%），五、六级难以安排工作的由用人单位按月发（70%/60%）；七至十级没有伤残津贴，这里为 0。低于当地最低工资的要补足差额。',
      ),
    ],
  },
})

/**
 * The two intermediates are shared, so both compensations follow one rule for the years. Age 60 or
 * less gives 20, age 68 gives 20 - (68 - 60) = 12, and from 75 on it is 5; without that last
 * branch age 81 would give -1. With an income of 50,000, age 68 and level 3, disability comes to
 * 50,000 × 12 × 0.8 = 480,000, and death to 600,000. The type decides which results are filled and
 * sets the others to 0. The preset level '10' gives the coefficient table, which has no fallback,
 * a key to find when the user skips the field.
 */
export const personalInjuryCalculator = defineCalculator({
  id: 'calc-personal-injury',
  name: '人身损害赔偿计算',
  summary: '算残疾赔偿金、死亡赔偿金与丧葬费。',
  scene: ['侵权', '交通事故'],
  lawRefs: [
    '最高人民法院关于审理人身损害赔偿案件适用法律若干问题的解释-0012',
    '最高人民法院关于审理人身损害赔偿案件适用法律若干问题的解释-0014',
    '最高人民法院关于审理人身损害赔偿案件适用法律若干问题的解释-0015',
  ],
  body: {
    explain:
      '残疾赔偿金与死亡赔偿金按受诉法院所在地上一年度城镇居民人均可支配收入计二十年，六十周岁以上每增一岁减一年，七十五周岁以上按五年（第十二、十五条）；丧葬费按职工月平均工资六个月总额（第十四条）。**统计数据每年变、各省不同，由你填**。被扶养人生活费按第十七条另算，不在本计算器内。',
    inputs: [
      {
        name: 'type',
        label: '赔偿类型',
        type: 'enum',
        required: true,
        options: [
          { value: 'disability', label: '伤残' },
          { value: 'death', label: '死亡' },
        ],
      },
      moneyInput('income', '上一年度城镇居民人均可支配收入', {
        unit: '元/年',
        hint: '受诉法院所在地的政府统计数据；受害人住所地或者经常居住地的更高，可以填那里的（第十八条）',
      }),
      { name: 'age', label: '受害人年龄', type: 'integer', unit: '岁', required: true },
      {
        name: 'level',
        label: '伤残等级',
        type: 'enum',
        required: false,
        default: '10',
        options: DISABILITY_LEVEL_OPTIONS,
        hint: '死亡的不用填',
      },
      moneyInput('monthlyWage', '职工月平均工资', {
        unit: '元/月',
        required: false,
        hint: '算丧葬费用，受诉法院所在地上一年度数据',
      }),
    ],
    lets: [
      intermediate(
        'years',
        '赔偿年限',
        choose(compare('age', 'lte', 60), 20, choose(compare('age', 'gte', 75), 5, sub(20, sub('age', 60)))),
      ),
      intermediate('coefficient', '伤残系数', table('level', DISABILITY_COEFFICIENT)),
    ],
    outputs: [
      output(
        'disabilityCompensation',
        '残疾赔偿金',
        '元',
        choose(is('type', 'disability'), mul(mul('income', 'years'), 'coefficient'), 0),
        '人均可支配收入 × 赔偿年限 × 伤残系数。年限按第十二条算；伤残系数（一级 100%、每降一级减 10%）是审判通行折算方式而非法条原文，以判决为准。',
      ),
      output(
        'deathCompensation',
        '死亡赔偿金',
        '元',
        choose(is('type', 'death'), mul('income', 'years'), 0),
        '人均可支配收入 × 赔偿年限（第十五条，年限规则与残疾赔偿金相同）。',
      ),
      output(
        'funeralCost',
        '丧葬费',
        '元',
        choose(is('type', 'death'), mul('monthlyWage', 6), 0),
        '职工月平均工资 × 6 个月（第十四条）。',
      ),
    ],
  },
})

/**
 * The lower end is 20% whatever the number of children; only the upper end moves, from 30% to 50%,
 * once the count reaches 2. An income of 10,000 gives 2,000 to 3,000 for one child and 2,000 to
 * 5,000 for two, and a third child changes nothing more.
 */
export const childSupportCalculator = defineCalculator({
  id: 'calc-child-support',
  name: '抚养费计算',
  summary: '按月总收入比例给出抚养费参考区间。',
  scene: ['婚姻家庭'],
  lawRefs: ['最高人民法院关于适用《中华人民共和国民法典》婚姻家庭编的解释（一）-0049'],
  body: {
    explain:
      '有固定收入的，抚养费一般按月总收入的 20%–30% 给付；负担两个以上子女的，比例可以适当提高，但一般不得超过 50%。具体数额还要看子女实际需要、父母负担能力与当地生活水平，所以这里给的是参考区间。',
    inputs: [
      moneyInput('monthlyIncome', '给付方月总收入', { unit: '元/月' }),
      { name: 'childCount', label: '子女人数', type: 'integer', required: true, default: 1 },
    ],
    outputs: [
      output('low', '月抚养费参考下限', '元/月', mul('monthlyIncome', 0.2), '月总收入 × 20%。'),
      output(
        'high',
        '月抚养费参考上限',
        '元/月',
        choose(compare('childCount', 'gte', 2), mul('monthlyIncome', 0.5), mul('monthlyIncome', 0.3)),
        '一个子女按月总收入 × 30%；两个以上子女比例可适当提高，但一般不超过 50%。',
      ),
    ],
  },
})
