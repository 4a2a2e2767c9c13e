// Clients in Hong Kong and Taiwan write 劉國華 for 刘国华. Whoever looks for a name looks in simplified characters, of which each stands
// where the written one does.

/** `pairs` are those of opencc-js. The result is as long as the text. */
export function createSimplifier(pairs: string): (text: string) => string {
  const simplifiedOf = new Map(
    pairs.split('|').flatMap((pair): [string, string][] => {
      const [traditional = '', simplified = ''] = pair.split(' ')
      return traditional.length === 1 && simplified.length === 1 && !IN_BOTH.includes(traditional)
        ? [[traditional, simplified]]
        : []
    }),
  )
  // Many a 账号 is written 帐号 still.
  for (const other of '帐帳') simplifiedOf.set(other, '账')
  const isTraditional = new Uint8Array(0x10000)
  for (const character of simplifiedOf.keys()) isTraditional[character.charCodeAt(0)] = 1
  return (text) => {
    // Nearly every text is in these already, and a long one is asked for several times.
    let simplified = ''
    let position = 0
    for (let index = 0; index < text.length; index++) {
      if (!isTraditional[text.charCodeAt(index)]) continue
      simplified += text.slice(position, index) + simplifiedOf.get(text.charAt(index))
      position = index + 1
    }
    return position === 0 ? text : simplified + text.slice(position)
  }
}

/** 乾坤, 二噁英, the surname 麴 and 大孃 are written so in both. */
const IN_BOTH = '乾麴薹孃噁'
