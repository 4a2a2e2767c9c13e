// The tables of the audit trail that the assistant and the fixed AI features share.

import type { Database } from 'better-sqlite3'

export function ensureAgentTables(db: Database): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS agent_runs (
      id TEXT PRIMARY KEY,
      entry TEXT NOT NULL,
      bot TEXT NOT NULL,
      title TEXT NOT NULL,
      status TEXT NOT NULL,
      message TEXT NOT NULL DEFAULT '',
      started_at TEXT NOT NULL,
      finished_at TEXT
    );
    CREATE TABLE IF NOT EXISTS agent_steps (
      run_id TEXT NOT NULL REFERENCES agent_runs(id) ON DELETE CASCADE,
      seq INTEGER NOT NULL,
      kind TEXT NOT NULL,
      tool TEXT NOT NULL DEFAULT '',
      args_hash TEXT NOT NULL DEFAULT '',
      args_summary TEXT NOT NULL DEFAULT '',
      result_digest TEXT NOT NULL DEFAULT '',
      approval TEXT NOT NULL DEFAULT '',
      at TEXT NOT NULL,
      PRIMARY KEY (run_id, seq)
    );
    CREATE INDEX IF NOT EXISTS idx_agent_runs_started ON agent_runs(started_at DESC);
  `)
}
