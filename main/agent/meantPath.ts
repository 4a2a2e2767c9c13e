// Which place on disk a model means. The privacy step gives names a pseudonym on their way out, and on the way back a client's
// short name may have become the full one: 案件/鲸鲨科技 comes back as 案件/深圳鲸鲨科技有限公司.

import fs from 'node:fs'
import path from 'node:path'
import { ToolFault } from './agentTool'

/** `known` are the paths that the case knows. Throws for a place that can't be told. */
export function findMeantPath(meant: string, known: readonly string[]): string {
  if (known.includes(meant)) return meant
  // Only to look at such a path sends the user's credentials to that machine.
  const isRemote = /^[\\/]{2}/.test(meant)
  if (!isRemote && path.isAbsolute(meant) && fs.existsSync(meant)) return meant
  const [found, ...others] = known.filter((candidate) => isSamePlace(candidate, meant))
  if (found !== undefined && others.length === 0) return found
  throw new ToolFault(
    `找不到「${meant}」这个位置。先用 dir_list 看绑定目录里有哪些文件，照它给的路径再试`,
    `找不到「${meant}」这个位置。`,
  )
}

function isSamePlace(one: string, other: string): boolean {
  const [parts, otherParts] = [splitPath(one), splitPath(other)]
  return parts.length === otherParts.length && parts.every((part, index) => isSameName(part, otherParts[index] ?? ''))
}

function splitPath(place: string): string[] {
  return place.split(/[\\/]+/)
}

/** One name holds all characters of the other, in their order. */
function isSameName(one: string, other: string): boolean {
  if (one === other) return true
  const [short, long] = one.length <= other.length ? [one, other] : [other, one]
  let found = 0
  for (const character of long) if (short.startsWith(character, found)) found += character.length
  return found === short.length && short !== ''
}
