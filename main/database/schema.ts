// Every table with all its columns, every full-text table and index of the one database. A statement leaves an existing
// table as it is: a new column also goes to `migrate.ts`, which adds it to older files. There are no triggers: whoever writes a base row writes
// its full-text row in the same transaction.

import type { Database } from 'better-sqlite3'

export function createTables(db: Database): void {
  db.exec(`${LIBRARY}${NOTES}${RECORDS}${FOLDERS}${FULL_TEXT}${CASES}${INDEXES}`)
}

/** Run again after legacy full-text tables were dropped. */
export function createSearchTables(db: Database): void {
  db.exec(FULL_TEXT)
}

const LIBRARY = `
  CREATE TABLE IF NOT EXISTS laws (
    id TEXT PRIMARY KEY,
    official_id TEXT NOT NULL,
    title TEXT NOT NULL,
    category TEXT NOT NULL,
    issuing_authority TEXT NOT NULL,
    promulgation_date TEXT NOT NULL,
    effective_date TEXT NOT NULL,
    status TEXT NOT NULL,
    article_count INTEGER NOT NULL DEFAULT 0,
    section_count INTEGER NOT NULL DEFAULT 0,
    updated_at TEXT NOT NULL,
    is_deleted INTEGER NOT NULL DEFAULT 0,
    origin TEXT NOT NULL DEFAULT 'seed',
    region TEXT NOT NULL DEFAULT '',
    data_date TEXT NOT NULL DEFAULT '' -- of the source of the text; later edits leave it
  );
  CREATE TABLE IF NOT EXISTS law_sections (
    id TEXT PRIMARY KEY,
    law_id TEXT NOT NULL REFERENCES laws(id) ON DELETE CASCADE,
    title TEXT NOT NULL,
    level INTEGER NOT NULL,
    path_json TEXT NOT NULL,
    sort_order INTEGER NOT NULL -- one sequence for the headings and articles of a law
  );
  CREATE TABLE IF NOT EXISTS articles (
    id TEXT PRIMARY KEY,
    law_id TEXT NOT NULL REFERENCES laws(id) ON DELETE CASCADE,
    article_number INTEGER NOT NULL, -- 第X条之N is X * 1000 + N
    display_number TEXT NOT NULL,
    path_json TEXT NOT NULL,
    text TEXT NOT NULL,
    status TEXT NOT NULL,
    sort_order INTEGER NOT NULL,
    is_user_modified INTEGER NOT NULL DEFAULT 0,
    UNIQUE (law_id, article_number)
  );
  CREATE TABLE IF NOT EXISTS article_versions (
    id TEXT PRIMARY KEY,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    text TEXT NOT NULL,
    effective_date TEXT NOT NULL,
    source_hash TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS law_data_versions (
    id TEXT PRIMARY KEY,
    law_id TEXT NOT NULL REFERENCES laws(id) ON DELETE CASCADE,
    source_hash TEXT NOT NULL,
    imported_at TEXT NOT NULL,
    article_count INTEGER NOT NULL,
    section_count INTEGER NOT NULL,
    added_article_count INTEGER NOT NULL,
    updated_article_count INTEGER NOT NULL,
    missing_article_count INTEGER NOT NULL,
    UNIQUE (law_id, source_hash)
  );
  CREATE TABLE IF NOT EXISTS forgotten_seed_laws ( -- deleted for good: the next start doesn't bring them back
    law_id TEXT PRIMARY KEY,
    deleted_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS seeded_law_files ( -- files of the preinstalled corpus that this library has taken in
    name TEXT PRIMARY KEY,
    stamp TEXT NOT NULL,
    source_hash TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS article_relations (
    id TEXT PRIMARY KEY,
    source_article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    target_article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    relation_type TEXT NOT NULL,
    source_type TEXT NOT NULL DEFAULT 'user',
    anchor_text TEXT,
    anchor_start_offset INTEGER,
    note TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL,
    CHECK (source_article_id <> target_article_id),
    UNIQUE (source_article_id, target_article_id, relation_type)
  );
  CREATE TABLE IF NOT EXISTS favorites (
    id TEXT PRIMARY KEY,
    target_type TEXT NOT NULL,
    target_id TEXT NOT NULL,
    created_at TEXT NOT NULL,
    UNIQUE (target_type, target_id)
  );
  CREATE TABLE IF NOT EXISTS recent_articles (
    article_id TEXT PRIMARY KEY REFERENCES articles(id) ON DELETE CASCADE,
    viewed_at TEXT NOT NULL
  );
`

const NOTES = `
  CREATE TABLE IF NOT EXISTS notes (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    content TEXT NOT NULL,
    anchor_text TEXT,
    anchor_start_offset INTEGER,
    is_starred INTEGER NOT NULL DEFAULT 0,
    is_deleted INTEGER NOT NULL DEFAULT 0,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL,
    archived_links_json TEXT NOT NULL DEFAULT '[]',
    content_rich TEXT,
    index_row INTEGER -- the number of its row in notes_fts
  );
  CREATE TABLE IF NOT EXISTS note_imports ( -- files whose notes are being taken in
    id INTEGER PRIMARY KEY,
    is_whole INTEGER NOT NULL DEFAULT 0 -- all its notes wait in notes_to_import: whatever happens, they will be taken
  );
  CREATE TABLE IF NOT EXISTS notes_to_import (
    import_id INTEGER NOT NULL REFERENCES note_imports(id) ON DELETE CASCADE,
    note_json TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS note_sync ( -- tells whether the account file speaks of this very database
    id INTEGER PRIMARY KEY CHECK (id = 1),
    mark TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS highlights (
    id TEXT PRIMARY KEY,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    text TEXT NOT NULL,
    start_offset INTEGER NOT NULL,
    color TEXT NOT NULL,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS note_article_links (
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    PRIMARY KEY (note_id, article_id)
  );
  CREATE TABLE IF NOT EXISTS waiting_article_links (
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    article_id TEXT NOT NULL,
    law_title TEXT NOT NULL,
    display_number TEXT NOT NULL,
    text TEXT NOT NULL,
    PRIMARY KEY (note_id, article_id)
  );
  CREATE TABLE IF NOT EXISTS case_references (
    id TEXT PRIMARY KEY,
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    title TEXT NOT NULL,
    court TEXT NOT NULL DEFAULT '',
    case_number TEXT NOT NULL DEFAULT '',
    judgment_date TEXT NOT NULL DEFAULT '',
    source TEXT NOT NULL DEFAULT '',
    url TEXT NOT NULL DEFAULT '',
    summary TEXT NOT NULL DEFAULT '',
    relevance TEXT NOT NULL DEFAULT '',
    quote TEXT NOT NULL DEFAULT '',
    tags_json TEXT NOT NULL DEFAULT '[]',
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL,
    index_row INTEGER -- the number of its row in case_references_fts
  );
  CREATE TABLE IF NOT EXISTS tags (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL UNIQUE,
    created_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS note_tags (
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    tag_id TEXT NOT NULL REFERENCES tags(id) ON DELETE CASCADE,
    PRIMARY KEY (note_id, tag_id)
  );
  CREATE TABLE IF NOT EXISTS note_attachments (
    id TEXT PRIMARY KEY,
    note_id TEXT REFERENCES notes(id) ON DELETE CASCADE, -- NULL until a saved note holds the image
    mime TEXT NOT NULL,
    width INTEGER NOT NULL,
    height INTEGER NOT NULL,
    byte_size INTEGER NOT NULL,
    data BLOB NOT NULL,
    created_at TEXT NOT NULL
  );
`

const RECORDS = `
  CREATE TABLE IF NOT EXISTS ai_records (
    id TEXT PRIMARY KEY,
    kind TEXT NOT NULL,
    title TEXT NOT NULL,
    payload_json TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_ai_records_kind ON ai_records(kind, created_at DESC);
  CREATE TABLE IF NOT EXISTS ai_cache (
    fingerprint TEXT PRIMARY KEY,
    model TEXT NOT NULL,
    feature TEXT NOT NULL,
    response TEXT NOT NULL,
    created_at TEXT NOT NULL,
    hits INTEGER NOT NULL DEFAULT 0,
    last_hit_at TEXT NOT NULL DEFAULT ''
  );
  CREATE INDEX IF NOT EXISTS idx_ai_cache_created ON ai_cache(created_at DESC);
  CREATE TABLE IF NOT EXISTS draft_templates (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    base_type TEXT NOT NULL,
    template_json TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_draft_templates_created ON draft_templates(created_at DESC);
  CREATE TABLE IF NOT EXISTS review_checklist_items (
    id TEXT PRIMARY KEY,
    contract_type TEXT NOT NULL,
    title TEXT NOT NULL,
    description TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL
  );
`

const FOLDERS = `
  CREATE TABLE IF NOT EXISTS folders (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    description TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS folder_subjects (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    value TEXT NOT NULL,
    kind TEXT NOT NULL,
    role TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL,
    PRIMARY KEY (folder_id, value)
  );
  CREATE TABLE IF NOT EXISTS person_letters ( -- of all who ever had a pseudonym; 李某 is the stem of 李某甲
    stem TEXT NOT NULL,
    number INTEGER NOT NULL,
    name_hash TEXT NOT NULL,
    PRIMARY KEY (stem, number),
    UNIQUE (stem, name_hash)
  );
  CREATE TABLE IF NOT EXISTS kept_names ( -- of deleted cases and parties, as long as some text or file may hold them
    value TEXT PRIMARY KEY,
    kind TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS folder_items (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    target_type TEXT NOT NULL,
    target_id TEXT NOT NULL,
    created_at TEXT NOT NULL,
    PRIMARY KEY (folder_id, target_type, target_id)
  );
  CREATE TABLE IF NOT EXISTS folder_facts (
    id TEXT PRIMARY KEY,
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    field TEXT NOT NULL,
    value TEXT NOT NULL,
    source TEXT NOT NULL DEFAULT '',
    method TEXT NOT NULL DEFAULT 'manual',
    confidence REAL NOT NULL DEFAULT 1,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_folder_facts_folder ON folder_facts(folder_id, field);
  CREATE TABLE IF NOT EXISTS folder_events (
    id TEXT PRIMARY KEY,
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    kind TEXT NOT NULL,
    anchor_type TEXT NOT NULL DEFAULT '',
    anchor_id TEXT NOT NULL DEFAULT '',
    date TEXT NOT NULL,
    title TEXT NOT NULL DEFAULT '',
    basis TEXT NOT NULL DEFAULT '',
    rule TEXT NOT NULL DEFAULT '',
    law_ref TEXT NOT NULL DEFAULT '',
    law_article_id TEXT NOT NULL DEFAULT '',
    confidence TEXT NOT NULL DEFAULT '',
    explain_json TEXT NOT NULL DEFAULT '[]',
    remind_at_json TEXT NOT NULL DEFAULT '[]',
    status TEXT NOT NULL DEFAULT 'open',
    is_user_edited INTEGER NOT NULL DEFAULT 0,
    deleted_rules TEXT NOT NULL DEFAULT '', -- of a key date: the exceptions whose deadlines were deleted, parted by blanks
    interruptions TEXT NOT NULL DEFAULT '', -- of a key date: when and by what its limitation started anew
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_folder_events_folder ON folder_events(folder_id, kind, date);
  CREATE INDEX IF NOT EXISTS idx_folder_events_due ON folder_events(kind, status, date);
  CREATE TABLE IF NOT EXISTS kept_forms ( -- court forms as far as they are filled
    form_id TEXT NOT NULL,
    folder_id TEXT REFERENCES folders(id) ON DELETE CASCADE, -- NULL for a form without a case
    content_json TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS idx_kept_forms_folder ON kept_forms(folder_id, form_id);
  CREATE TABLE IF NOT EXISTS folder_dirs (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    path TEXT NOT NULL,
    watch INTEGER NOT NULL DEFAULT 0,
    created_at TEXT NOT NULL,
    unread_folders INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (folder_id, path)
  );
  CREATE TABLE IF NOT EXISTS folder_files (
    id TEXT PRIMARY KEY,
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    path TEXT NOT NULL,
    name TEXT NOT NULL,
    ext TEXT NOT NULL DEFAULT '',
    byte_size INTEGER NOT NULL DEFAULT 0,
    modified_at TEXT NOT NULL DEFAULT '',
    is_new INTEGER NOT NULL DEFAULT 0,
    is_gone INTEGER NOT NULL DEFAULT 0, -- the last scan of its directory hasn't found it
    indexed_at TEXT NOT NULL,
    UNIQUE (folder_id, path)
  );
  CREATE INDEX IF NOT EXISTS idx_folder_files_folder ON folder_files(folder_id, name);
`

// The trigram tokenizer finds any run of three or more characters, as continuous Chinese text needs. The id columns
// are stored and not indexed: deleting by them scans the whole table, so delete by rowid, which notes and case references
// remember.
const FULL_TEXT = `
  CREATE VIRTUAL TABLE IF NOT EXISTS articles_fts USING fts5(
    article_id UNINDEXED, law_id UNINDEXED, title, article_number, body, tokenize = 'trigram'
  );
  CREATE VIRTUAL TABLE IF NOT EXISTS notes_fts USING fts5(
    note_id UNINDEXED, title, body, tags, tokenize = 'trigram'
  );
  CREATE VIRTUAL TABLE IF NOT EXISTS case_references_fts USING fts5(
    case_reference_id UNINDEXED, note_id UNINDEXED, title, case_number, court, body, tags, tokenize = 'trigram'
  );
  CREATE VIRTUAL TABLE IF NOT EXISTS folder_files_fts USING fts5(
    file_id UNINDEXED, folder_id UNINDEXED, name, ext, tokenize = 'trigram'
  );
`

const CASES = `
  CREATE TABLE IF NOT EXISTS guiding_cases (
    id TEXT PRIMARY KEY,
    number INTEGER NOT NULL,
    title TEXT NOT NULL,
    keywords_json TEXT NOT NULL,
    gist TEXT NOT NULL,
    facts TEXT NOT NULL,
    result TEXT NOT NULL,
    reasoning TEXT NOT NULL,
    related_laws_json TEXT NOT NULL,
    issued_line TEXT NOT NULL,
    published_at TEXT NOT NULL,
    source_url TEXT NOT NULL,
    hash TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS guiding_case_article_links (
    case_id TEXT NOT NULL,
    article_id TEXT NOT NULL,
    law_title TEXT NOT NULL,
    display_number TEXT NOT NULL,
    has_old_number INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (case_id, article_id)
  );
  CREATE TABLE IF NOT EXISTS gazette_cases (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    category TEXT NOT NULL,
    issue_year INTEGER NOT NULL,
    issue_no INTEGER NOT NULL,
    case_number TEXT NOT NULL,
    court TEXT NOT NULL,
    doc_type TEXT NOT NULL,
    summary TEXT NOT NULL,
    body TEXT NOT NULL,
    source_url TEXT NOT NULL
  );
  CREATE TABLE IF NOT EXISTS gazette_case_article_links (
    case_id TEXT NOT NULL,
    article_id TEXT NOT NULL,
    law_title TEXT NOT NULL,
    display_number TEXT NOT NULL,
    has_old_number INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (case_id, article_id)
  );
  CREATE TABLE IF NOT EXISTS gazette_import_state (
    id INTEGER PRIMARY KEY CHECK (id = 1),
    fingerprint TEXT NOT NULL
  );
`

// By time for the latest notes. The others by their foreign key: without it, deleting a large law looks through a whole
// table for each of its articles.
const INDEXES = `
  CREATE INDEX IF NOT EXISTS idx_notes_to_import_import ON notes_to_import(import_id);
  CREATE INDEX IF NOT EXISTS idx_notes_updated ON notes(updated_at) WHERE is_deleted = 0;
  CREATE INDEX IF NOT EXISTS idx_note_attachments_note ON note_attachments(note_id);
  CREATE INDEX IF NOT EXISTS idx_gazette_case_links_article ON gazette_case_article_links(article_id);
  CREATE INDEX IF NOT EXISTS idx_guiding_case_links_article ON guiding_case_article_links(article_id);
  CREATE INDEX IF NOT EXISTS idx_highlights_article_offset ON highlights(article_id, start_offset);
  CREATE INDEX IF NOT EXISTS idx_case_references_note_updated ON case_references(note_id, updated_at);
  CREATE INDEX IF NOT EXISTS idx_article_relations_source
    ON article_relations(source_article_id, relation_type, updated_at);
  CREATE INDEX IF NOT EXISTS idx_article_relations_target
    ON article_relations(target_article_id, relation_type, updated_at);
  CREATE INDEX IF NOT EXISTS idx_law_sections_law ON law_sections(law_id);
  CREATE INDEX IF NOT EXISTS idx_article_versions_article ON article_versions(article_id, created_at);
  CREATE INDEX IF NOT EXISTS idx_note_article_links_article ON note_article_links(article_id);
`
