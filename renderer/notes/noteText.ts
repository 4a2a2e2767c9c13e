// Notes in a line or two, for lists.

/** The first line that holds text. Digits at its start go, list numbers or not. */
export function noteFirstLine(markdown: string): string {
  const line = markdown.split('\n').find((text) => text.trim()) ?? ''
  return withoutMarks(line)
    .replace(/^[->#\d.\s]+/, '')
    .trim()
}

/** The whole text as one line. */
export function notePreviewText(markdown: string): string {
  return withoutMarks(markdown)
    .split('\n')
    .map((line) =>
      line
        .replace(/^[\s>#*-]+/, '')
        // 3.5万元 is a sum, not the third point.
        .replace(/^\d+\.(?!\d)\s*/, '')
        .trim(),
    )
    .filter(Boolean)
    .join(' ')
}

function withoutMarks(markdown: string): string {
  return markdown.replace(/!\[[^\]]*\]\([^)]*\)/g, '[图片]').replace(/\*\*|__|~~|<c [a-z]+>|<\/c>|<\/?u>/g, '')
}
