import type { CalculatorOutput } from '../../../shared/skills/runCalculator'
import { citeSkillLawRef, findSkillLawRef, parseSkillLawRef } from '../../../shared/skills/skillLawRefs'
import type { CalculatorInput, CalculatorSkill } from '../../../shared/skills/skills'
import { saveAsNote } from '../../notes/saveAsNote'

/** The note names what was filled in, each value, how it is computed, and the articles, to which it is linked. */
export async function saveSkillResultAsNote(
  skill: CalculatorSkill,
  inputs: ReadonlyMap<string, string>,
  outputs: CalculatorOutput[],
): Promise<void> {
  const resolved = await kestrane.resolveLawRefs(skill.lawRefs.flatMap((ref) => parseSkillLawRef(ref) ?? []))
  const refs = skill.lawRefs.map((ref) => {
    const target = findSkillLawRef(ref, resolved)
    return { text: citeSkillLawRef(ref, target?.displayNumber), articleId: target?.articleId }
  })
  const content = [
    `## ${skill.name}`,
    '',
    `按这些算：${skill.body.inputs.flatMap((input) => describeInput(input, inputs.get(input.name)) ?? []).join('；')}`,
    '',
    ...outputs.map(({ label, value, unit = '' }) => `- ${label}：${value}${unit}`),
    '',
    '### 怎么算的',
    ...outputs.map(({ label, explain }) => `- ${label}：${explain}`),
    '',
    `依据：${refs.map(({ text }) => text).join('、')}`,
  ].join('\n')
  const articleIds = refs.flatMap(({ articleId }) => articleId ?? [])
  await saveAsNote({ title: `${skill.name}结果`, content, tags: [], articleIds }, '已存成笔记')
}

/** Null for one that was left empty. */
function describeInput(
  { label, unit = '', options = [], default: preset }: CalculatorInput,
  given = '',
): string | null {
  const value = given.trim() || String(preset ?? '')
  const choice = options.find((option) => option.value === value)?.label
  return value ? `${label} ${choice ?? value + unit}` : null
}
