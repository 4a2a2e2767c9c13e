-- The tables as the first released version made them. Users have such files: never change this one.
CREATE TABLE laws (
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
    updated_at TEXT NOT NULL
  , is_deleted INTEGER NOT NULL DEFAULT 0, origin TEXT NOT NULL DEFAULT 'seed', region TEXT NOT NULL DEFAULT '');
CREATE TABLE law_sections (
    id TEXT PRIMARY KEY,
    law_id TEXT NOT NULL REFERENCES laws(id) ON DELETE CASCADE,
    title TEXT NOT NULL,
    level INTEGER NOT NULL,
    path_json TEXT NOT NULL,
    sort_order INTEGER NOT NULL -- one sequence for the headings and articles of a law
  );
CREATE TABLE articles (
    id TEXT PRIMARY KEY,
    law_id TEXT NOT NULL REFERENCES laws(id) ON DELETE CASCADE,
    article_number INTEGER NOT NULL, -- 第X条之N is X * 1000 + N
    display_number TEXT NOT NULL,
    path_json TEXT NOT NULL,
    text TEXT NOT NULL,
    status TEXT NOT NULL,
    sort_order INTEGER NOT NULL, is_user_modified INTEGER NOT NULL DEFAULT 0,
    UNIQUE (law_id, article_number)
  );
CREATE TABLE article_versions (
    id TEXT PRIMARY KEY,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    text TEXT NOT NULL,
    effective_date TEXT NOT NULL,
    source_hash TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
CREATE TABLE law_data_versions (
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
CREATE TABLE forgotten_seed_laws ( -- deleted for good: the next start doesn't bring them back
    law_id TEXT PRIMARY KEY,
    deleted_at TEXT NOT NULL
  );
CREATE TABLE seeded_law_files ( -- files of the preinstalled corpus that this library has taken in
    name TEXT PRIMARY KEY,
    stamp TEXT NOT NULL,
    source_hash TEXT NOT NULL
  );
CREATE TABLE notes (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    content TEXT NOT NULL,
    anchor_text TEXT,
    anchor_start_offset INTEGER,
    is_starred INTEGER NOT NULL DEFAULT 0,
    is_deleted INTEGER NOT NULL DEFAULT 0,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  , archived_links_json TEXT NOT NULL DEFAULT '[]', content_rich TEXT);
CREATE TABLE highlights (
    id TEXT PRIMARY KEY,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    text TEXT NOT NULL,
    start_offset INTEGER NOT NULL,
    color TEXT NOT NULL,
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
CREATE TABLE note_article_links (
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    article_id TEXT NOT NULL REFERENCES articles(id) ON DELETE CASCADE,
    PRIMARY KEY (note_id, article_id)
  );
CREATE TABLE article_relations (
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
CREATE TABLE case_references (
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
    updated_at TEXT NOT NULL
  );
CREATE TABLE tags (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL UNIQUE,
    created_at TEXT NOT NULL
  );
CREATE TABLE note_tags (
    note_id TEXT NOT NULL REFERENCES notes(id) ON DELETE CASCADE,
    tag_id TEXT NOT NULL REFERENCES tags(id) ON DELETE CASCADE,
    PRIMARY KEY (note_id, tag_id)
  );
CREATE TABLE favorites (
    id TEXT PRIMARY KEY,
    target_type TEXT NOT NULL,
    target_id TEXT NOT NULL,
    created_at TEXT NOT NULL,
    UNIQUE (target_type, target_id)
  );
CREATE TABLE recent_articles (
    article_id TEXT PRIMARY KEY REFERENCES articles(id) ON DELETE CASCADE,
    viewed_at TEXT NOT NULL
  );
CREATE TABLE folders (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    description TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
CREATE TABLE ai_records (
    id TEXT PRIMARY KEY,
    kind TEXT NOT NULL,
    title TEXT NOT NULL,
    payload_json TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
CREATE INDEX idx_ai_records_kind ON ai_records(kind, created_at DESC);
CREATE TABLE ai_cache (
    fingerprint TEXT PRIMARY KEY,
    model TEXT NOT NULL,
    feature TEXT NOT NULL,
    response TEXT NOT NULL,
    created_at TEXT NOT NULL,
    hits INTEGER NOT NULL DEFAULT 0,
    last_hit_at TEXT NOT NULL DEFAULT ''
  );
CREATE INDEX idx_ai_cache_created ON ai_cache(created_at DESC);
CREATE TABLE draft_templates (
    id TEXT PRIMARY KEY,
    name TEXT NOT NULL,
    base_type TEXT NOT NULL,
    template_json TEXT NOT NULL,
    created_at TEXT NOT NULL
  );
CREATE INDEX idx_draft_templates_created ON draft_templates(created_at DESC);
CREATE TABLE review_checklist_items (
    id TEXT PRIMARY KEY,
    contract_type TEXT NOT NULL,
    title TEXT NOT NULL,
    description TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL
  );
CREATE TABLE folder_subjects (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    value TEXT NOT NULL,
    kind TEXT NOT NULL,
    role TEXT NOT NULL DEFAULT '',
    created_at TEXT NOT NULL,
    PRIMARY KEY (folder_id, value)
  );
CREATE TABLE folder_items (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    target_type TEXT NOT NULL,
    target_id TEXT NOT NULL,
    created_at TEXT NOT NULL,
    PRIMARY KEY (folder_id, target_type, target_id)
  );
CREATE TABLE folder_facts (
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
CREATE INDEX idx_folder_facts_folder ON folder_facts(folder_id, field);
CREATE TABLE folder_events (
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
    created_at TEXT NOT NULL,
    updated_at TEXT NOT NULL
  );
CREATE INDEX idx_folder_events_folder ON folder_events(folder_id, kind, date);
CREATE INDEX idx_folder_events_due ON folder_events(kind, status, date);
CREATE TABLE folder_dirs (
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    path TEXT NOT NULL,
    watch INTEGER NOT NULL DEFAULT 0,
    created_at TEXT NOT NULL,
    PRIMARY KEY (folder_id, path)
  );
CREATE TABLE folder_files (
    id TEXT PRIMARY KEY,
    folder_id TEXT NOT NULL REFERENCES folders(id) ON DELETE CASCADE,
    path TEXT NOT NULL,
    name TEXT NOT NULL,
    ext TEXT NOT NULL DEFAULT '',
    byte_size INTEGER NOT NULL DEFAULT 0,
    modified_at TEXT NOT NULL DEFAULT '',
    is_new INTEGER NOT NULL DEFAULT 0,
    indexed_at TEXT NOT NULL,
    UNIQUE (folder_id, path)
  );
CREATE INDEX idx_folder_files_folder ON folder_files(folder_id, name);
CREATE VIRTUAL TABLE articles_fts USING fts5(
    article_id UNINDEXED, law_id UNINDEXED, title, article_number, body, tokenize = 'trigram'
  );
CREATE VIRTUAL TABLE notes_fts USING fts5(
    note_id UNINDEXED, title, body, tags, tokenize = 'trigram'
  );
CREATE VIRTUAL TABLE case_references_fts USING fts5(
    case_reference_id UNINDEXED, note_id UNINDEXED, title, case_number, court, body, tags, tokenize = 'trigram'
  );
CREATE VIRTUAL TABLE folder_files_fts USING fts5(
    file_id UNINDEXED, folder_id UNINDEXED, name, ext, tokenize = 'trigram'
  );
CREATE TABLE guiding_cases (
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
CREATE TABLE guiding_case_article_links (
    case_id TEXT NOT NULL,
    article_id TEXT NOT NULL,
    law_title TEXT NOT NULL,
    display_number TEXT NOT NULL,
    PRIMARY KEY (case_id, article_id)
  );
CREATE TABLE gazette_cases (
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
CREATE TABLE gazette_case_article_links (
    case_id TEXT NOT NULL,
    article_id TEXT NOT NULL,
    law_title TEXT NOT NULL,
    display_number TEXT NOT NULL,
    PRIMARY KEY (case_id, article_id)
  );
CREATE TABLE gazette_import_state (
    id INTEGER PRIMARY KEY CHECK (id = 1),
    fingerprint TEXT NOT NULL
  );
CREATE TABLE note_attachments (
    id TEXT PRIMARY KEY,
    note_id TEXT REFERENCES notes(id) ON DELETE CASCADE, -- NULL until a saved note holds the image
    mime TEXT NOT NULL,
    width INTEGER NOT NULL,
    height INTEGER NOT NULL,
    byte_size INTEGER NOT NULL,
    data BLOB NOT NULL,
    created_at TEXT NOT NULL
  );
CREATE INDEX idx_note_attachments_note ON note_attachments(note_id);
CREATE INDEX idx_gazette_case_links_article ON gazette_case_article_links(article_id);
CREATE INDEX idx_guiding_case_links_article ON guiding_case_article_links(article_id);
CREATE INDEX idx_highlights_article_offset ON highlights(article_id, start_offset);
CREATE INDEX idx_case_references_note_updated ON case_references(note_id, updated_at);
CREATE INDEX idx_article_relations_source
    ON article_relations(source_article_id, relation_type, updated_at);
CREATE INDEX idx_article_relations_target
    ON article_relations(target_article_id, relation_type, updated_at);
CREATE INDEX idx_law_sections_law ON law_sections(law_id);
CREATE INDEX idx_article_versions_article ON article_versions(article_id, created_at);
CREATE INDEX idx_note_article_links_article ON note_article_links(article_id);
CREATE TABLE agent_runs (
      id TEXT PRIMARY KEY,
      entry TEXT NOT NULL,
      bot TEXT NOT NULL,
      title TEXT NOT NULL,
      status TEXT NOT NULL,
      message TEXT NOT NULL DEFAULT '',
      started_at TEXT NOT NULL,
      finished_at TEXT
    );
CREATE TABLE agent_steps (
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
CREATE INDEX idx_agent_runs_started ON agent_runs(started_at DESC);
