declare module 'opencc-js/dict/TSCharacters' {
  /** Pairs such as "丟 丢", with a bar between them. */
  const pairs: string
  export default pairs
}
