// How much the models that the program offers can read, and how much of it a request takes. A model that isn't listed
// here, such as a local one, is never checked.

/** In tokens. */
const CONTEXT_WINDOWS: ReadonlyMap<string, number> = new Map([
  ['deepseek-flash', 1_048_576],
  ['deepseek-v4-pro', 1_048_576],
  ['qwen-plus', 1_000_000],
  ['qwen-turbo', 1_000_000],
  ['qwen-long', 10_000_000],
  ['deepseek/deepseek-v4.1-flash', 1_048_576],
  ['deepseek/deepseek-v4-pro', 1_048_576],
  ['deepseek/deepseek-chat', 163_840],
  ['qwen/qwen-plus', 1_000_000],
  ['qwen/qwen-2.5-72b-instruct', 32_768],
  ['anthropic/claude-sonnet-4.5', 1_000_000],
  ['anthropic/claude-haiku-4.5', 200_000],
])

/** For the answer, when a request names no limit. */
const OUTPUT_RESERVE = 4096
/** For what a service wraps around the messages. */
const TEMPLATE_MARGIN = 512
/** For the answer of a model whose window is unknown. */
const UNKNOWN_MODEL_OUTPUT = 8000
const OUTPUT_SHARE = 1 / 4

/** Where Chinese, Japanese and Korean characters begin. */
const FIRST_WIDE = 0x2e80
const TOKENS_PER_WIDE = 0.6
const TOKENS_PER_NARROW = 0.3

export function estimateTokens(text: string): number {
  let wide = 0
  let narrow = 0
  for (let index = 0; index < text.length; index++) {
    const code = text.codePointAt(index) ?? 0
    if (code >= FIRST_WIDE) wide++
    else narrow++
    if (code > 0xffff) index++
  }
  return Math.ceil(wide * TOKENS_PER_WIDE + narrow * TOKENS_PER_NARROW)
}

/** Null for a model whose window is unknown. */
export function contextLimitFor(model: string): number | null {
  return CONTEXT_WINDOWS.get(model.trim()) ?? null
}

/** The most that a request may carry, in tokens. Null for a model whose window is unknown. */
export function inputBudgetFor(model: string, maxTokens: number = OUTPUT_RESERVE): number | null {
  const limit = contextLimitFor(model)
  return limit === null ? null : Math.max(0, limit - maxTokens - TEMPLATE_MARGIN)
}

/** How long an answer to ask for. */
export function outputBudgetFor(model: string, desired: number): number {
  const limit = contextLimitFor(model)
  return Math.min(desired, limit === null ? UNKNOWN_MODEL_OUTPUT : Math.floor(limit * OUTPUT_SHARE))
}

type Overflow = { model: string; estimated: number; budget: number }

export function contextOverflowMessage({ model, estimated, budget }: Overflow): string {
  const [needed, possible] = [estimated, budget].map((tokens) => tokens.toLocaleString('en-US'))
  // A model that isn't listed is the user's own, and its service has told how much it reads.
  const remedy =
    contextLimitFor(model) === null
      ? '请在模型服务里把上下文长度（Context length）调大，或减少材料'
      : '请减少材料（卷宗归纳可以少选几份文件），或换用长上下文模型'
  return `材料太长：预估约 ${needed} token，而模型 ${model} 这次最多能读 ${possible} token。${remedy}。`
}
