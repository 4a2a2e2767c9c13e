const WIDTH: usize = 96
const ROW: usize = WIDTH * 2
/** What a character, its word and the pair that it begins tell. */
const IDS: usize = 3
/** So many sums as there are registers for: they have 32 bits, and the numbers of a layer 16. */
const SUMS: usize = 128
/** By so many bits weights are larger than the numbers of a layer. */
const WEIGHT_BITS: i32 = 10

/** What the first layer gets by `describe` is so many bits too long. */
const DESCRIBED_BITS: i32 = 12

/**
 * What an id tells the first layer of the `taps` characters around it, a row for each. `numbers` describe it, `count` of them, and
 * each has a row in `weights`. Those of the next character stand `step` bytes further on.
 */
export function describe(numbers: usize, count: usize, weights: usize, step: usize, taps: usize, output: usize): void {
  for (let tap: usize = 0; tap < taps; tap++, weights += step) {
    for (let part: usize = 0; part < ROW; part += 32, output += 32) {
      const half = i32x4.splat(1 << (DESCRIBED_BITS - 1))
      let a = half
      let b = half
      let c = half
      let d = half
      for (let at: usize = 0; at < count; at++) {
        const number = v128.load16_splat(numbers + at * 2)
        const row = weights + at * ROW + part
        const one = v128.load(row)
        const other = v128.load(row, 16)
        a = i32x4.add(a, i32x4.extmul_low_i16x8_s(number, one))
        b = i32x4.add(b, i32x4.extmul_high_i16x8_s(number, one))
        c = i32x4.add(c, i32x4.extmul_low_i16x8_s(number, other))
        d = i32x4.add(d, i32x4.extmul_high_i16x8_s(number, other))
      }
      v128.store(output, shorten(a, b, DESCRIBED_BITS))
      v128.store(output, shorten(c, d, DESCRIBED_BITS), 16)
    }
  }
}

/**
 * The first layer. `ids` are `IDS` numbers for each character. Each has `taps` rows in `tables`: what it tells of the character
 * `taps / 2` places behind it, and so on to the one as far before it. Only characters whose byte in `wanted` is set are looked at.
 */
export function begin(
  ids: usize,
  tables: usize,
  bias: usize,
  output: usize,
  count: usize,
  taps: usize,
  wanted: usize,
): void {
  for (let place: usize = 0; place < count; place++, output += ROW, ids += IDS * 4) {
    if (!load<u8>(wanted + place)) continue
    for (let part: usize = 0; part < ROW; part += 64) {
      let a = v128.load(bias + part)
      let b = v128.load(bias + part, 16)
      let c = v128.load(bias + part, 32)
      let d = v128.load(bias + part, 48)
      for (let at: usize = 0; at < taps * IDS; at++) {
        const row = tables + (usize(load<u32>(ids + at * 4)) * taps + at / IDS) * ROW + part
        a = i16x8.add_sat_s(a, v128.load(row))
        b = i16x8.add_sat_s(b, v128.load(row, 16))
        c = i16x8.add_sat_s(c, v128.load(row, 32))
        d = i16x8.add_sat_s(d, v128.load(row, 48))
      }
      const nothing = i16x8.splat(0)
      v128.store(output + part, i16x8.max_s(a, nothing))
      v128.store(output + part, i16x8.max_s(b, nothing), 16)
      v128.store(output + part, i16x8.max_s(c, nothing), 32)
      v128.store(output + part, i16x8.max_s(d, nothing), 48)
    }
  }
}

/**
 * A further layer: to the numbers of each character come those that it and the ones `distance` before and behind it speak for.
 * `weights` has a row of pairs for each two numbers of the three, and then what each sum begins with, in 32 bits. `found` is room
 * for the numbers that count.
 */
export function goOn(
  input: usize,
  distance: i32,
  weights: usize,
  output: usize,
  count: usize,
  found: usize,
  wanted: usize,
): void {
  const bias = weights + 3 * WIDTH * ROW
  for (let place: usize = 0; place < count; place++, input += ROW, output += ROW) {
    if (!load<u8>(wanted + place)) continue
    // Many are 0, and speak for nothing.
    let end = found
    let row = weights
    for (let side = -1; side < 2; side++) {
      const beside = input + side * distance * i32(ROW)
      for (let at: usize = 0; at < ROW; at += 4, row += ROW * 2) {
        const pair = load<u32>(beside + at)
        store<u32>(end, pair)
        store<u32>(end, u32(row), 4)
        end += pair ? 8 : 0
      }
    }
    for (let begun: usize = 0; begun < WIDTH * 4; begun += SUMS) {
      const own = bias + begun
      let a = v128.load(own)
      let b = v128.load(own, 16)
      let c = v128.load(own, 32)
      let d = v128.load(own, 48)
      let e = v128.load(own, 64)
      let f = v128.load(own, 80)
      let g = v128.load(own, 96)
      let h = v128.load(own, 112)
      for (let at = found; at < end; at += 8) {
        const pair = v128.load32_splat(at)
        const speaks = usize(load<u32>(at, 4)) + begun
        a = i32x4.add(a, i32x4.dot_i16x8_s(pair, v128.load(speaks)))
        b = i32x4.add(b, i32x4.dot_i16x8_s(pair, v128.load(speaks, 16)))
        c = i32x4.add(c, i32x4.dot_i16x8_s(pair, v128.load(speaks, 32)))
        d = i32x4.add(d, i32x4.dot_i16x8_s(pair, v128.load(speaks, 48)))
        e = i32x4.add(e, i32x4.dot_i16x8_s(pair, v128.load(speaks, 64)))
        f = i32x4.add(f, i32x4.dot_i16x8_s(pair, v128.load(speaks, 80)))
        g = i32x4.add(g, i32x4.dot_i16x8_s(pair, v128.load(speaks, 96)))
        h = i32x4.add(h, i32x4.dot_i16x8_s(pair, v128.load(speaks, 112)))
      }
      const part = begun / 2
      finish(input + part, output + part, a, b)
      finish(input + part + 16, output + part + 16, c, d)
      finish(input + part + 32, output + part + 32, e, f)
      finish(input + part + 48, output + part + 48, g, h)
    }
  }
}

// @ts-ignore: AssemblyScript has decorators for functions.
@inline
function finish(input: usize, output: usize, one: v128, other: v128): void {
  const sums = shorten(one, other, WEIGHT_BITS)
  v128.store(output, i16x8.max_s(i16x8.add_sat_s(sums, v128.load(input)), i16x8.splat(0)))
}

// @ts-ignore
@inline
function shorten(one: v128, other: v128, bits: i32): v128 {
  return i16x8.narrow_i32x4_s(i32x4.shr_s(one, bits), i32x4.shr_s(other, bits))
}
