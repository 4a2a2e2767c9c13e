// Relations between articles: directed, of one of seven types, made by the user, perhaps from a quoted passage. One
// is kept for each source, target and type.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type {
  Article,
  ArticleRelation,
  ArticleRelationInput,
  ArticleRelationItem,
  ArticleRelationLists,
  ArticleRelationType,
} from '../../shared/library/laws'
import { cleanAnchorStartOffset, cleanAnchorText, cleanOptionalText } from '../base/textInput'
import { articleExists, queryArticles } from './articleRows'

const RELATION_TYPES: ArticleRelationType[] = [
  'references',
  'explains',
  'conflicts',
  'depends_on',
  'similar',
  'procedure',
  'user_related',
]

export function articleRelations(db: Database, articleId: string): ArticleRelationLists {
  return {
    outgoing: queryArticleRelations(db, 'outgoing', '= ?', articleId),
    incoming: queryArticleRelations(db, 'incoming', '= ?', articleId),
  }
}

/** By article id, for the articles of the law that have relations. One within the law stands under both its ends. */
export function articleRelationsForLaw(db: Database, lawId: string): Record<string, ArticleRelationLists> {
  const lists: Record<string, ArticleRelationLists> = {}
  const listsOf = (articleId: string) => (lists[articleId] ??= { outgoing: [], incoming: [] })
  for (const item of queryArticleRelations(db, 'outgoing', OF_LAW, lawId)) {
    listsOf(item.sourceArticleId).outgoing.push(item)
  }
  for (const item of queryArticleRelations(db, 'incoming', OF_LAW, lawId)) {
    listsOf(item.targetArticleId).incoming.push(item)
  }
  return lists
}

/** Saving the same source, target and type again keeps the relation and replaces its anchor and note. */
export function createArticleRelation(db: Database, input: ArticleRelationInput): ArticleRelation {
  if (!RELATION_TYPES.includes(input.relationType)) throw new Error('Invalid article relation type')
  const sourceId = input.sourceArticleId.trim()
  const targetId = input.targetArticleId.trim()
  if (!sourceId || !targetId || sourceId === targetId) throw new Error('Invalid article relation input')
  if (!articleExists(db, sourceId) || !articleExists(db, targetId)) throw new Error('Article relation target not found')
  const now = new Date().toISOString()
  return db
    .prepare<unknown[], ArticleRelation>(
      `INSERT INTO article_relations (
        id, source_article_id, target_article_id, relation_type, source_type, anchor_text, anchor_start_offset, note,
        created_at, updated_at
      ) VALUES (?, ?, ?, ?, 'user', ?, ?, ?, ?, ?)
      ON CONFLICT (source_article_id, target_article_id, relation_type) DO UPDATE SET
        source_type = excluded.source_type, anchor_text = excluded.anchor_text,
        anchor_start_offset = excluded.anchor_start_offset, note = excluded.note, updated_at = excluded.updated_at
      RETURNING ${RELATION_COLUMNS}`,
    )
    .get(
      randomUUID(),
      sourceId,
      targetId,
      input.relationType,
      cleanAnchorText(input.anchorText),
      cleanAnchorStartOffset(input.anchorStartOffset),
      cleanOptionalText(input.note),
      now,
      now,
    ) as ArticleRelation
}

export function deleteArticleRelation(db: Database, relationId: string): void {
  db.prepare('DELETE FROM article_relations WHERE id = ?').run(relationId)
}

/** The listed article's column and that of the article at the other end. */
const ENDS = {
  outgoing: { listed: 'source_article_id', other: 'target_article_id' },
  incoming: { listed: 'target_article_id', other: 'source_article_id' },
}

const OF_LAW = 'IN (SELECT id FROM articles WHERE law_id = ?)'

/** `condition` tells which articles are listed: fixed text that follows their id, with one bound value. The relation
 *  saved last comes first. Articles of laws in the trash are there too. */
function queryArticleRelations(
  db: Database,
  direction: keyof typeof ENDS,
  condition: '= ?' | typeof OF_LAW,
  value: string,
): ArticleRelationItem[] {
  const { listed, other } = ENDS[direction]
  const relations = db
    .prepare<[string], ArticleRelation>(
      `SELECT ${RELATION_COLUMNS} FROM article_relations
      JOIN articles ON articles.id = ${other} JOIN laws ON laws.id = articles.law_id
      WHERE ${listed} ${condition} ORDER BY article_relations.updated_at DESC, laws.title, articles.sort_order`,
    )
    .all(value)
  const otherIds = `SELECT ${other} FROM article_relations WHERE ${listed} ${condition}`
  const articles = new Map(
    queryArticles(db, `WHERE articles.id IN (${otherIds})`, value).map((article) => [article.id, article]),
  )
  return relations.map((relation) => {
    const otherId = direction === 'outgoing' ? relation.targetArticleId : relation.sourceArticleId
    return { ...relation, direction, article: articles.get(otherId) as Article }
  })
}

const RELATION_COLUMNS = `
  article_relations.id, source_article_id AS sourceArticleId, target_article_id AS targetArticleId,
  relation_type AS relationType, source_type AS sourceType, anchor_text AS anchorText,
  anchor_start_offset AS anchorStartOffset, note, article_relations.created_at AS createdAt,
  article_relations.updated_at AS updatedAt`
