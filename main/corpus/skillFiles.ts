// The skills catalogue and its packages on the maker's data host. They are unsigned data: whoever takes them shows them
// whole to the user first.

import { DEFAULT_DATA_BASE_URL, fetchBytes } from './signedFiles'

export const SKILL_PATH_PATTERN = /^skills\/[a-z][a-z0-9-]{2,47}\/skill\.json$/

export async function fetchSkillCatalog(baseUrl = DEFAULT_DATA_BASE_URL): Promise<unknown> {
  return fetchJson(`${baseUrl}/skills/catalog.json`)
}

/** The path comes from the catalogue. One that leads elsewhere is refused before any request. */
export async function fetchSkillPackage(relativePath: string, baseUrl = DEFAULT_DATA_BASE_URL): Promise<unknown> {
  if (!SKILL_PATH_PATTERN.test(relativePath)) throw new Error(`技能包路径不合规：${relativePath}`)
  return fetchJson(`${baseUrl}/${relativePath}`)
}

async function fetchJson(url: string): Promise<unknown> {
  return JSON.parse((await fetchBytes(url)).toString('utf8'))
}
