// How a review is divided: each section puts some points of the checklist to some clauses, and sections run side by side.

import type { ContractClause } from '../../shared/review/contract'
import type { ChecklistItem } from '../../shared/review/report'
import { MISSED_CLAUSES } from './checklists'

/** How many sections run at a time, and how many the plan aims at. */
export const REVIEW_CONCURRENCY = 4
/** With fewer points a section isn't worth its request. */
const MAX_ITEMS_PER_BUCKET = 4
/** For what stands around a clause in the prompt. */
const CLAUSE_OVERHEAD = 20

export type ReviewSection = {
  label: string
  checklist: ChecklistItem[]
  batch: ContractClause[]
  batchIndex: number
  batchCount: number
  bucketIndex: number
  bucketCount: number
}

/** Runs of clauses of at most `maxChars`. A longer clause makes one alone. */
export function batchClauses(clauses: ContractClause[], maxChars: number): ContractClause[][] {
  const batches: ContractClause[][] = []
  let size = 0
  for (const clause of clauses) {
    const cost = clause.text.length + CLAUSE_OVERHEAD
    const batch = batches.at(-1)
    if (batch && size + cost <= maxChars) {
      batch.push(clause)
      size += cost
    } else {
      batches.push([clause])
      size = cost
    }
  }
  return batches
}

type PlanOptions = { batches: ContractClause[][]; checklist: ChecklistItem[]; concurrency?: number }

/** In the order in which they start. */
export function planReviewSections({
  batches,
  checklist,
  concurrency = REVIEW_CONCURRENCY,
}: PlanOptions): ReviewSection[] {
  if (!batches.length || !checklist.length) return []
  const needed = Math.max(1, Math.ceil(concurrency / batches.length))
  const buckets = bucketChecklist(checklist, Math.min(needed, Math.ceil(checklist.length / MAX_ITEMS_PER_BUCKET)))
  return buckets.flatMap((bucket, bucketIndex) =>
    batches.map((batch, batchIndex) => ({
      label: bucketLabel(bucket),
      checklist: bucket,
      batch,
      batchIndex,
      batchCount: batches.length,
      bucketIndex,
      bucketCount: buckets.length,
    })),
  )
}

/** Only the first bucket may tell what the contract lacks. So the user's own points go there, and then the clauses that are
 *  missed most. */
export function bucketChecklist(checklist: ChecklistItem[], bucketCount: number): ChecklistItem[][] {
  const bounds = Array.from({ length: bucketCount + 1 }, (_, index) =>
    Math.ceil((index * checklist.length) / bucketCount),
  )
  const rank = ({ id, isCustom }: ChecklistItem) => {
    const place = MISSED_CLAUSES.indexOf(id)
    return isCustom ? -1 : place < 0 ? MISSED_CLAUSES.length : place
  }
  const first = checklist.toSorted((one, other) => rank(one) - rank(other)).slice(0, bounds[1])
  const items = [
    ...checklist.filter((item) => first.includes(item)),
    ...checklist.filter((item) => !first.includes(item)),
  ]
  return bounds.slice(1).map((end, index) => items.slice(bounds[index], end))
}

export function bucketLabel(bucket: ChecklistItem[]): string {
  const [first] = bucket
  if (!first) return '通用条款'
  return bucket.length === 1 ? first.title : `${first.title}等 ${bucket.length} 项`
}

export function sectionNarration(section: ReviewSection): string {
  return `正在核对${sectionName(section)}…`
}

export function sectionName({ label, batchIndex, batchCount }: ReviewSection): string {
  return batchCount > 1 ? `${label}（第 ${batchIndex + 1}/${batchCount} 段条款）` : label
}

export type TaskResult<Value> = { status: 'ok'; value: Value } | { status: 'failed'; error: unknown }

/** Takes the items in their order, at most `limit` at a time. One failure stops no other; results stand at the places of
 *  their items. */
export async function runWithConcurrency<Item, Value>(
  items: Item[],
  limit: number,
  worker: (item: Item, index: number) => Promise<Value>,
): Promise<TaskResult<Value>[]> {
  const results: TaskResult<Value>[] = []
  const waiting = items.entries()
  async function runLane() {
    // All lanes take from the one iterator.
    for (const [index, item] of waiting) {
      try {
        results[index] = { status: 'ok', value: await worker(item, index) }
      } catch (error) {
        results[index] = { status: 'failed', error }
      }
    }
  }
  await Promise.all(Array.from({ length: Math.max(1, Math.min(limit, items.length)) }, runLane))
  return results
}
