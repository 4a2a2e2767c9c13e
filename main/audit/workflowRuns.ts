// The trail of contract reviews and law questions, which take fixed steps and ask for no approval. It never stands in
// their way: what can't be written is logged, and the work goes on.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { AgentBotId, AgentEntry, AgentRunEnd, AgentStepKind } from '../../shared/agent/runs'
import { clipText } from '../../shared/base/clipText'
import { type AuditSink, createAuditSink } from './auditTrail'

const TITLE_MAX_CHARS = 60
const SUMMARY_MAX_CHARS = 200

export type WorkflowRunInput = { entry: AgentEntry; bot: AgentBotId; title: string }
export type WorkflowStep = { kind: AgentStepKind; tool?: string; summary: string }
export type WorkflowRun = {
  runId: string
  /** Ignored after the end. */
  step(step: WorkflowStep): void
  /** Only the first end counts. */
  finish(status: AgentRunEnd, message?: string): void
}

let auditSink: AuditSink | null = null

/** Without a sink the runs leave no trail. */
export function setWorkflowAuditSink(sink: AuditSink | null): void {
  auditSink = sink
}

/** For each database that is opened, so that no run writes through a closed connection. */
export function attachWorkflowAudit(db: Database): void {
  try {
    setWorkflowAuditSink(createAuditSink(db))
  } catch (error) {
    console.error('Workflow audit unavailable:', error)
    setWorkflowAuditSink(null)
  }
}

export function startWorkflowRun({ entry, bot, title }: WorkflowRunInput): WorkflowRun {
  const runId = randomUUID()
  let seq = 0
  let isFinished = false
  write('startRun', (sink) => {
    const startedAt = new Date().toISOString()
    sink.startRun({ id: runId, entry, bot, title: clipText(title, TITLE_MAX_CHARS, ''), status: 'running', startedAt })
  })
  return {
    runId,
    step({ kind, tool = '', summary }) {
      if (isFinished) return
      seq += 1
      const proposal = { tool, argsHash: '', argsSummary: '', approval: '' } as const
      const resultDigest = clipText(summary, SUMMARY_MAX_CHARS, '')
      write('recordStep', (sink) =>
        sink.recordStep({ ...proposal, runId, seq, kind, resultDigest, at: new Date().toISOString() }),
      )
    },
    finish(status, message = '') {
      if (isFinished) return
      isFinished = true
      write('finishRun', (sink) => sink.finishRun(runId, status, message))
    },
  }
}

function write(action: keyof AuditSink, run: (sink: AuditSink) => void): void {
  try {
    if (auditSink) run(auditSink)
  } catch (error) {
    console.error(`Workflow audit ${action} failed:`, error)
  }
}
