// The articles on which a skill rests, as links where the library holds them.

import { citeSkillLawRef, findSkillLawRef, parseSkillLawRef } from '../../../shared/skills/skillLawRefs'
import { useAnswer } from '../../base/useAnswer'
import { LawRefLink } from '../../library/LawRefLink'
import { Hint } from '../../ui/arrangement'

export function SkillLawRefs({ lawRefs }: { lawRefs: readonly string[] }) {
  const { value: resolved } = useAnswer(
    'resolveLawRefs',
    lawRefs.flatMap((ref) => parseSkillLawRef(ref) ?? []),
  )
  const refs = lawRefs.map((ref) => ({ text: citeSkillLawRef(ref), target: findSkillLawRef(ref, resolved ?? []) }))
  const missing = refs.filter(({ target }) => !target).map(({ text }) => text)
  return (
    <div>
      <p>
        法规出处：
        {refs.map(({ text, target }, index) => (
          <span key={text}>
            {index > 0 && '、'}
            {target ? (
              <LawRefLink target={target} isBlue>
                {text}
              </LawRefLink>
            ) : (
              text
            )}
          </span>
        ))}
      </p>
      {resolved && missing.length > 0 && (
        <Hint>{missing.join('、')}不在本地法库，这一条点不开；要核就得对照官方发布的原文。</Hint>
      )}
    </div>
  )
}
