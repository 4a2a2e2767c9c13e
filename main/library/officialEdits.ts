// Whether the user may change the texts of official laws. The preference is asked at every write.

let isAllowed: () => boolean = () => true

/** Until start-up installs the preference, every edit is allowed. */
export function setOfficialEditGuard(probe: () => boolean): void {
  isAllowed = probe
}

export function areOfficialEditsAllowed(): boolean {
  return isAllowed()
}
