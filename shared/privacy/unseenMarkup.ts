/** What a reader doesn't see, though it may stand within a word: tags, the address of a link and line ends in JSON. */
export const UNSEEN_MARKUP =
  '<\\/?(?:br|[abcipsu]|em|strong|mark|span|font|del|ins|su[bp])(?: [^<>]*)?\\/?>|\\]\\([./#]*[a-z][^()\\s]*\\)|\\\\[nrt]'
