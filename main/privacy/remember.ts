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

/** The same for what is asked again and again of one text. Of the one before nothing is kept. */
export function rememberInText<Answer>(ask: (word: string, text: string) => Answer): typeof ask {
  let latest = ''
  let answer = remember((word) => ask(word, latest))
  return (word, text) => {
    if (text !== latest) {
      latest = text
      answer = remember((word) => ask(word, text))
    }
    return answer(word)
  }
}
