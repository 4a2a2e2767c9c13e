/** Whether the text has all characters of the name in their order: 民诉法 is 民事诉讼法. */
export function holdsInOrder(text: string, name: string): boolean {
  let place = -1
  return [...name].every((character) => {
    place = text.indexOf(character, place + 1)
    return place >= 0
  })
}
