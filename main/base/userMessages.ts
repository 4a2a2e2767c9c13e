// What a user reads when something fails. The program's own messages are Chinese; libraries and the system throw English
// ones.

const CJK = /[\u4e00-\u9fa5]/

/** The error's own message when it is one of the program's, else `fallback`, the sentence of the failed operation. */
export function toUserMessage(error: unknown, fallback: string): string {
  const message = error instanceof Error ? error.message : String(error)
  return CJK.test(message) && !isForeign(error) ? message : fallback
}

/** An error to throw in place of `error`, which stays attached as its cause. */
export function asUserError(error: unknown, fallback: string): Error {
  return new Error(toUserMessage(error, fallback), { cause: error })
}

/** Errors of the system and of the database have a code and may name a Chinese file; those of a parser quote its text. */
function isForeign(error: unknown): boolean {
  return error instanceof SyntaxError || (error instanceof Error && 'code' in error)
}
