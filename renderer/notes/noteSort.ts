// The orders in which an article's notes can stand.

export const NOTE_SORT_OPTIONS = [
  { id: 'position', label: '按正文位置' },
  { id: 'newest', label: '最近更新' },
  { id: 'oldest', label: '最早创建' },
  { id: 'starred', label: '星标优先' },
] as const
