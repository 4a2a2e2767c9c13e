// Scripts open no windows: the program's open handler hears of it, and the script gets null. Chromium would first open one
// and leave this page hanging when it is closed again too soon.

import { send } from './mainProcess'

/** In every frame, so that none can lend another its own way. Only the window's own document speaks with the program. */
export function refuseWindows(): void {
  window.open = (address = '', frameName = '', features = '') => {
    const url = new URL(address, document.baseURI).href
    if (window === window.top) send({ kind: 'windowOpen', request: { url, frameName, features } })
    return null
  }
}
