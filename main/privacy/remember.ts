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

/** The same for what is asked again and again of one text. */
export function rememberInText<Answer>(ask: (word: string, text: string) => Answer): typeof ask {
  const answersOf = rememberTexts((text) => remember((word) => ask(word, text)))
  return (word, text) => answersOf(text)(word)
}

/** Asks once for each of the last long texts: one and what is left of it without some names are asked in turns. */
export function rememberTexts<Answer>(ask: (text: string) => Answer): (text: string) => Answer {
  let latest: readonly { text: string; answer: Answer }[] = []
  return (text) => {
    const known = latest.find((one) => one.text === text)
    if (known) {
      // Two long texts are compared character by character, unless they are one and the same.
      known.text = text
      return known.answer
    }
    const answer = ask(text)
    latest = [{ text, answer }, ...latest.slice(0, MAX_TEXTS - 1)]
    return answer
  }
}
const MAX_TEXTS = 4
