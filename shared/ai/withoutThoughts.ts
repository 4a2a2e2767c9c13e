// Some models think aloud before they answer. That is no part of the answer: its braces would break what reads JSON, and the
// materials that it weighs would count as cited.

const NAME = '(?:\\w+:)?(?:think|thinking|thoughts?|reasoning)'
/** <think>, and [THINK] and ◁think▷ of others. */
export const THOUGHTS_BEGIN = `[<[◁]${NAME}[>\\]▷]`
const THOUGHTS_END = `[<[◁]/${NAME}[>\\]▷]`

/** Up to the mark that ends them. The template of some services has written their beginning, so that only this mark comes. */
export const ENDED_THOUGHTS = new RegExp(`^[\\s\\S]*${THOUGHTS_END}`, 'i')
/** Some models think again between two parts of the answer. */
const MARKED_THOUGHTS = new RegExp(`${THOUGHTS_BEGIN}[\\s\\S]*?${THOUGHTS_END}`, 'gi')

/** For an answer that has come in pieces: in its first ones nothing told that they were none. */
export function withoutThoughts(answer: string): string {
  if (!ENDED_THOUGHTS.test(answer)) return answer
  return answer.replace(MARKED_THOUGHTS, '').replace(ENDED_THOUGHTS, '').trimStart()
}
