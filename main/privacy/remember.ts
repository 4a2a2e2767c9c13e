/** Asks once for each word. */
export function remember<Answer>(ask: (word: string) => Answer): (word: string) => Answer {
  const answers = new Map<string, { answer: Answer }>()
  return (word) => {
    const known = answers.get(word) ?? { answer: ask(word) }
    answers.set(word, known)
    return known.answer
  }
}
