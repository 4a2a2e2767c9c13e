import { create } from 'zustand'

/** The code that waits for the user to note it. It is shown once and can't be read again, so it outlives the page. */
export const useRecoveryCode = create<{ code: string | null }>(() => ({ code: null }))

export function showRecoveryCode(code: string | null): void {
  useRecoveryCode.setState({ code })
}
