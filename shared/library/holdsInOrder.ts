/** Whether the text has all characters of the name in their order: 民诉法 is 民事诉讼法. */
export function holdsInOrder(text: string, name: string): boolean {
  let place = -1
  return [...name].every((character) => {
    place = text.indexOf(character, place + 1)
    return place >= 0
  })
}

/** Those whose titles hold the text in any letter case, else those that it is short for. */
export function findByTitle<Named extends { title: string }>(laws: readonly Named[], text: string): Named[] {
  const wanted = text
    .replace(/[《》]/g, '')
    .trim()
    .toLowerCase()
  const found = laws.filter(({ title }) => title.toLowerCase().includes(wanted))
  return found.length > 0 ? found : laws.filter(({ title }) => holdsInOrder(title.toLowerCase(), wanted))
}
