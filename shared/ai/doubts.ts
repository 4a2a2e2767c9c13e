// What nothing bears out in a text that a model has written. Each doubt is named by its very words, which are its place.

/** Undefined when there is nothing to say. */
export function describeDoubts(doubts: readonly string[]): string | undefined {
  return doubts.length > 0 ? `请核对，材料和所引法条里没有：${doubts.join('、')}。` : undefined
}

/** Without those whose place the lawyer has corrected. */
export function listOpenDoubts(doubts: readonly string[], text: string): string[] {
  return doubts.filter((words) => text.includes(words))
}
