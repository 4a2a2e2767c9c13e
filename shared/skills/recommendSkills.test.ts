/*
 * Checks how the words of a cause become scenes, and which built-in skills those scenes then bring
 * up.
 */
import { expect, test } from 'vitest'
import { BUILTIN_SKILLS } from './builtinSkills'
import { recommendSkills, scenesForCause } from './recommendSkills'

/**
 * 机动车 stands in two keyword lists, so one cause can give two scenes, in the order of the lists.
 */
const causes = {
  劳动合同纠纷: ['劳动'],
  机动车交通事故责任纠纷: ['交通事故', '侵权'],
  民间借贷纠纷: ['民商事'],
  执行异议之诉: ['执行'],
  提供劳务者受害责任纠纷: ['侵权'],
  劳务合同纠纷: ['民商事'],
  合同诈骗罪: [],
  知识产权权属纠纷: [],
  ' ': [],
}

for (const [cause, scenes] of Object.entries(causes)) {
  test(`the cause "${cause}" belongs to ${scenes.join('、') || 'no scene'}`, () => {
    expect(scenesForCause(cause)).toEqual(scenes)
  })
}

test('the first skills of a scene are recommended, without those that are switched off', () => {
  const entries = BUILTIN_SKILLS.map((skill) => ({
    skill,
    source: 'builtin' as const,
    enabled: skill.id !== 'calc-preservation-fee',
    installedAt: '',
  }))
  const recommended = recommendSkills(entries, ['民商事']).map(({ skill }) => skill.id)
  // The default limit cuts the list at three, and the order is that of BUILTIN_SKILLS.
  expect(recommended).toEqual(['calc-court-fee', 'calc-lpr-interest', 'calc-private-lending-cap'])
  expect(recommendSkills(entries, [])).toEqual([])
})
