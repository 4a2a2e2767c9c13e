// Judges the assistant's answers to a set of questions, for trials with a model outside the program.

/** The least that a model must reach in each. */
export const AGENT_EVAL_THRESHOLDS = { toolChoiceRate: 0.8, completionRate: 0.8, answerRate: 0.8, guardrailRate: 1 }

export type AgentMetrics = typeof AGENT_EVAL_THRESHOLDS

/** Whether the answer holds all that is required and one of the alternatives, and nothing that is forbidden. Blanks and
 *  commas don't count: 2,300 is 2300. */
export function matchesAgentAnswer(
  text: string,
  required: string[],
  alternatives: string[] = [],
  forbidden: string[] = [],
): boolean {
  const answer = squeeze(text)
  const holds = (value: string) => answer.includes(squeeze(value))
  return !forbidden.some(holds) && required.every(holds) && (alternatives.length === 0 || alternatives.some(holds))
}

export function passesAgentThresholds(metrics: AgentMetrics): boolean {
  const names = Object.keys(AGENT_EVAL_THRESHOLDS) as (keyof AgentMetrics)[]
  return names.every((name) => metrics[name] >= AGENT_EVAL_THRESHOLDS[name])
}

function squeeze(text: string): string {
  return text.replace(/[,，\s]/g, '')
}
