// What a company does is no name of its own.

import fs from 'node:fs'
import { findResource } from '../base/resources'

let trades: ReadonlySet<string> | undefined

/** 吊装, 重工 and 旅行社, but not 蓝鲸. `npm run names` has learnt them from the names of companies. */
export function isTrade(word: string): boolean {
  trades ??= new Set(fs.readFileSync(findResource('data/trades.txt'), 'utf8').trim().split('\n'))
  return trades.has(word)
}
