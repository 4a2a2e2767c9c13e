/** The name by which lawyers call a national law. */
export function shortLawTitle(title: string): string {
  return title.replace('中华人民共和国', '')
}
