/**
 * The sentence for the user about a failure: what the main process said, without the prefix that a failed request gets
 * on its way to the page. `fallback` is for a failure without words, and for the English ones of the system and of libraries.
 */
export function errorMessage(error: unknown, fallback: string): string {
  const message = error instanceof Error ? error.message : ''
  const [, ...afterPrefix] = message.split('Error: ')
  const said = afterPrefix.join('Error: ').trim() || message
  return /\p{Script=Han}/u.test(said) ? said : fallback
}
