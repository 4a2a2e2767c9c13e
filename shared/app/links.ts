// The maker's addresses outside the program. They open in the system's browser, never in a window of the program.

export const SITE_URL = 'https://www.kestrane.example/'
export const TERMS_URL = `${SITE_URL}terms.html`
export const PRIVACY_URL = `${SITE_URL}privacy.html`
/** The public list of issues, where users report problems and suggestions. */
export const FEEDBACK_URL = 'https://code.kestrane.example/kestrane/kestrane/issues'
