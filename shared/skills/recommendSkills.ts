// Which skills a case folder suggests, by the words of its cause of action. No model is asked.

import type { SkillListEntry } from './skills'

const SCENE_KEYWORDS = [
  { scene: '劳动', keywords: ['劳动', '工伤', '竞业', '工资', '社保', '经济补偿'] },
  { scene: '交通事故', keywords: ['交通事故', '机动车'] },
  {
    scene: '侵权',
    keywords: [
      ...['交通事故', '机动车', '侵权', '人身损害', '医疗损害', '名誉', '隐私', '产品责任'],
      ...['生命权', '身体权', '健康权', '提供劳务者', '义务帮工'],
    ],
  },
  {
    scene: '婚姻家庭',
    keywords: ['离婚', '婚姻', '婚约', '彩礼', '抚养', '赡养', '扶养', '继承', '遗产', '同居'],
  },
  { scene: '执行', keywords: ['执行'] },
]

/** Words such as 合同 stand in the causes above too, so they count only when none of those matches. */
const COMMERCIAL = {
  scene: '民商事',
  keywords: [
    ...['借贷', '借款', '欠款', '货款', '买卖', '合同', '租赁', '担保', '保证'],
    ...['股权', '公司', '票据', '保险', '建设工程', '承揽', '居间', '委托', '债'],
  ],
}

export function scenesForCause(cause: string): string[] {
  // 合同诈骗罪 has neither a court fee nor interest.
  if (/罪\s*$/.test(cause)) return []
  const isMeant = ({ keywords }: { keywords: string[] }) => keywords.some((keyword) => cause.includes(keyword))
  const scenes = SCENE_KEYWORDS.filter(isMeant).map(({ scene }) => scene)
  if (scenes.length > 0) return scenes
  return isMeant(COMMERCIAL) ? [COMMERCIAL.scene] : []
}

/** The first that are switched on and made for one of the scenes. */
export function recommendSkills(
  skills: readonly SkillListEntry[],
  scenes: readonly string[],
  limit = 3,
): SkillListEntry[] {
  return skills
    .filter(({ enabled, skill }) => enabled && skill.scene.some((scene) => scenes.includes(scene)))
    .slice(0, limit)
}
