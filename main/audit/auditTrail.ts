// The audit trail in the database: written step by step while a run goes on, read back as a whole.

import type { Database } from 'better-sqlite3'
import type {
  AgentRunDetail,
  AgentRunEnd,
  AgentRunRecord,
  AgentRunSummary,
  AgentStepRecord,
} from '../../shared/agent/runs'

/** All three throw what the database throws. */
export type AuditSink = {
  startRun(record: AgentRunRecord): void
  recordStep(record: AgentStepRecord): void
  finishRun(runId: string, status: AgentRunEnd, message: string): void
}

/** Writes through this connection only: a reopened database needs a new one. */
export function createAuditSink(db: Database): AuditSink {
  const insertRun = db.prepare<AgentRunRecord>(
    `INSERT INTO agent_runs (id, entry, bot, title, status, started_at)
    VALUES (@id, @entry, @bot, @title, @status, @startedAt)`,
  )
  const insertStep = db.prepare<AgentStepRecord>(
    // A run goes on when its trail is cleared.
    `INSERT INTO agent_steps (run_id, seq, kind, tool, args_hash, args_summary, result_digest, approval, at)
    SELECT @runId, @seq, @kind, @tool, @argsHash, @argsSummary, @resultDigest, @approval, @at
    WHERE EXISTS (SELECT 1 FROM agent_runs WHERE id = @runId)`,
  )
  const finish = db.prepare('UPDATE agent_runs SET status = ?, message = ?, finished_at = ? WHERE id = ?')
  return {
    startRun: (record) => void insertRun.run(record),
    recordStep: (record) => void insertStep.run(record),
    finishRun: (runId, status, message) => void finish.run(status, message, new Date().toISOString(), runId),
  }
}

/** The newest first. */
export function listAgentRuns(db: Database, limit = 30): AgentRunSummary[] {
  return db.prepare<[number], AgentRunSummary>(`${SELECT_RUN} ORDER BY started_at DESC LIMIT ?`).all(limit)
}

export function getAgentRun(db: Database, runId: string): AgentRunDetail | null {
  const run = db.prepare<[string], AgentRunSummary>(`${SELECT_RUN} WHERE id = ?`).get(runId)
  if (!run) return null
  const steps = db
    .prepare<[string], AgentStepRecord>(
      `SELECT run_id AS runId, seq, kind, tool, args_hash AS argsHash, args_summary AS argsSummary,
        result_digest AS resultDigest, approval, at
      FROM agent_steps WHERE run_id = ? ORDER BY seq`,
    )
    .all(runId)
  return { ...run, steps }
}

/** Answers how many runs there were. Their steps go with them. */
export function clearAgentRuns(db: Database): number {
  return db.prepare('DELETE FROM agent_runs').run().changes
}

const SELECT_RUN = 'SELECT id, entry, bot, title, status, started_at AS startedAt FROM agent_runs'
