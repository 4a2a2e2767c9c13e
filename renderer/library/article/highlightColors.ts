/** The first one is that of the first highlight. */
export const HIGHLIGHT_COLORS = [
  { name: '黄色', value: '#facc15' },
  { name: '绿色', value: '#86efac' },
  { name: '蓝色', value: '#93c5fd' },
  { name: '粉色', value: '#f9a8d4' },
  { name: '紫色', value: '#c4b5fd' },
] as const
