// Where the files lie that the user has chosen or dropped in a page. Only Chromium knows.

import type { PageTarget } from './browser'
import { PAGE_END } from './pageMessages'

type RemoteObject = { objectId: string }

/** Those that the page has laid out, in their order. Empty for a file that was made in memory. */
export async function findFilePaths(target: PageTarget): Promise<string[]> {
  const expression = `window.${PAGE_END}.files`
  const { result: list } = await target.send<{ result: RemoteObject }>('Runtime.evaluate', { expression })
  const { result: members } = await target.send<{ result: { name: string; value?: RemoteObject }[] }>(
    'Runtime.getProperties',
    { objectId: list.objectId, ownProperties: true },
  )
  const files = members.filter(({ name }) => /^\d+$/.test(name))
  return Promise.all(
    files.map(async ({ value }) => {
      const { path } = await target.send<{ path: string }>('DOM.getFileInfo', { objectId: value?.objectId })
      return path
    }),
  )
}
