/** Asks once for each word. Of more than `most` it forgets all. */
export function remember<Answer>(ask: (word: string) => Answer, most = Infinity): (word: string) => Answer {
  const answers = new Map<string, { answer: Answer }>()
  return (word) => {
    const known = answers.get(word)
    if (known) return known.answer
    const answer = ask(word)
    if (answers.size >= most) answers.clear()
    answers.set(word, { answer })
    return answer
  }
}
