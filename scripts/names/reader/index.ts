// What the privacy step computes for each character of a text, several numbers at a time, as JavaScript can't. Written in
// AssemblyScript, and compiled into data/reader.wasm by
// npx -p assemblyscript asc scripts/names/reader/index.ts -O3 --enable simd --runtime stub --importMemory -o data/reader.wasm

export { begin, describe, goOn } from './layers'
export { addUp, addWords, compare, divide, kindOf, readTraits, setTables } from './traits'
