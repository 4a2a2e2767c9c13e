/** Raised figures, as in m², are no part of the number before them. */
export function toSuperscript(figures: string): string {
  return figures.replace(/[0-9]/g, (digit) => '⁰¹²³⁴⁵⁶⁷⁸⁹'.charAt(Number(digit)))
}
