// How the relations between articles are called.

import type { ArticleRelationType } from '../../../shared/library/laws'

export const RELATION_TYPES: readonly { value: ArticleRelationType; label: string }[] = [
  { value: 'references', label: '引用' },
  { value: 'explains', label: '解释' },
  { value: 'conflicts', label: '冲突' },
  { value: 'depends_on', label: '适用前提' },
  { value: 'similar', label: '相似规则' },
  { value: 'procedure', label: '程序衔接' },
  { value: 'user_related', label: '自定义' },
]

export function relationTypeLabel(type: string): string {
  return RELATION_TYPES.find(({ value }) => value === type)?.label ?? '关联'
}
