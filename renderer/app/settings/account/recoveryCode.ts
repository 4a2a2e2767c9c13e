import { create } from 'zustand'

/** The code that waits for the user to note it. It is shown once and can't be read again, so it outlives the page. */
export const useRecoveryCode = create<{ code: string | null; isReplacement: boolean }>(() => ({
  code: null,
  isReplacement: false,
}))

/** `isReplacement`: until the user has noted it, an older code stays the valid one. */
export function showRecoveryCode(code: string | null, isReplacement = false): void {
  useRecoveryCode.setState({ code, isReplacement })
}
