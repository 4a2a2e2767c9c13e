// Whether a formula from outside the program has the shape that the interpreter and the pages rely on. A kind of node that
// the program doesn't know passes here: the formula then fails when it is computed.

import { isRecord } from '../base/asRecord'
import { MAX_DEPTH } from './formula'

/** What is wrong first, in words for the user; undefined for a sound tree. The caller bounds the nesting. */
export function findFormulaFault(node: unknown, depth = 0): string | undefined {
  // The root has depth 0 and the limit itself still passes, so the deepest branch may hold
  // MAX_DEPTH + 1 nodes.
  if (depth > MAX_DEPTH) return TOO_DEEP
  if (!isRecord(node) || typeof node.op !== 'string') return '公式节点不合法'
  const faultIn = (part: unknown) => findFormulaFault(part, depth + 1)
  switch (node.op) {
    case 'num':
      // Number.isFinite converts nothing, so the text '5' is refused just like NaN or a missing
      // value.
      return Number.isFinite(node.value) ? undefined : malformed(node.op)
    case 'var':
      return typeof node.name === 'string' ? undefined : malformed(node.op)
    case 'add':
    case 'sub':
    case 'mul':
    case 'div':
      // A missing operand arrives as undefined and fails the record test one level down. The right
      // side is looked at only when the left is sound.
      return faultIn(node.left) ?? faultIn(node.right)
    case 'min':
    case 'max':
      // An empty list passes here, as there is no part to find a fault in.
      return Array.isArray(node.args) ? firstFault(node.args, faultIn) : malformed(node.op)
    case 'round':
    case 'ceil':
    case 'floor':
    case 'abs':
      return faultIn(node.arg)
    case 'if':
      // The condition takes up a level of its own: for an `if` at depth 3 it has depth 4, and the
      // two sides of its comparison depth 5.
      return findConditionFault(node.cond, depth + 1) ?? faultIn(node.then) ?? faultIn(node.else)
    case 'bracket':
      return isBracket(node) ? faultIn(node.value) : malformed(node.op)
    case 'table':
      return isTable(node) ? faultIn(node.key) : malformed(node.op)
  }
}

const TOO_DEEP = '公式嵌套过深'

function findConditionFault(cond: unknown, depth: number): string | undefined {
  if (depth > MAX_DEPTH) return TOO_DEEP
  if (!isRecord(cond)) return malformed('if')
  // A condition has no `op`; the member it carries decides its kind. With several present, `match`
  // wins over `logic`, and `logic` over `cmp`.
  if ('match' in cond) {
    const { match } = cond
    const isSound = isRecord(match) && typeof match.name === 'string' && typeof match.value === 'string'
    return isSound ? undefined : malformed('match')
  }
  if ('logic' in cond) {
    // Wrapping the single item lets `not` share the loop below. A missing item becomes
    // [undefined], which is then reported as a malformed condition.
    const items = cond.logic === 'not' ? [cond.item] : cond.items
    if (!Array.isArray(items) || typeof cond.logic !== 'string') return malformed('logic')
    return firstFault(items, (item) => findConditionFault(item, depth + 1))
  }
  if (typeof cond.cmp !== 'string') return malformed('cmp')
  return findFormulaFault(cond.left, depth + 1) ?? findFormulaFault(cond.right, depth + 1)
}

function isBracket({ base, tiers = [] }: Record<string, unknown>): boolean {
  // The default covers only a missing list, so `tiers: null` is refused. A tier must state `upTo`,
  // if only as null.
  const isTier = (tier: unknown) =>
    isRecord(tier) && Number.isFinite(tier.rate) && (tier.upTo === null || Number.isFinite(tier.upTo))
  return Number.isFinite(base) && Array.isArray(tiers) && tiers.every(isTier)
}

function isTable({ entries = [], fallback = 0 }: Record<string, unknown>): boolean {
  const isEntry = (entry: unknown) => isRecord(entry) && typeof entry.match === 'string' && Number.isFinite(entry.value)
  return Number.isFinite(fallback) && Array.isArray(entries) && entries.every(isEntry)
}

function firstFault(parts: unknown[], faultIn: (part: unknown) => string | undefined): string | undefined {
  for (const part of parts) {
    const fault = faultIn(part)
    if (fault) return fault
  }
  return undefined
}

function malformed(kind: string): string {
  return `公式节点 ${kind} 的内容格式不对`
}
