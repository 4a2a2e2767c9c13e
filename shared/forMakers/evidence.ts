// The statistics by which experiments are planned and read. The program itself never asks them: they stand here so that
// every report gives the same numbers.

/** An A/B test that would need more weeks isn't run as one. Experiments run one after another. */
export const EVIDENCE_TIERING = { maxAbWeeks: 8, alpha: 0.05, power: 0.8 } as const
/**
 * Far stricter than the `alpha` of an experiment, and not looked at until `SRM_MIN_USERS` are
 * there.
 */
export const SRM_ALERT_P = 0.001
const SRM_MIN_USERS = 100

/**
 * `perArm` and `total` are filled in whichever method is chosen. `weeks` is Infinity while nobody
 * sees the entry point, which JSON would write as null.
 */
export type EvidencePlan = {
  method: 'ab' | 'funnel_interview'
  perArm: number
  total: number
  weeks: number
  /** For the experiment's card. */
  verdict: string
}

/**
 * `baseline` and `mde` are shares of 1, not percentages, and `mde` is an absolute step: 0.2 with
 * 0.05 asks whether the rate rises to 0.25.
 */
type PlanOptions = {
  baseline: number
  mde: number
  /** Users who see that very entry point in a week, not downloads. */
  weeklyExposure: number
  maxAbWeeks?: number
}

/**
 * Bad rates throw in `sampleSizePerArm` before any method is chosen.
 */
export function planEvidence(options: PlanOptions): EvidencePlan {
  const { baseline, mde, weeklyExposure, maxAbWeeks = EVIDENCE_TIERING.maxAbWeeks } = options
  const perArm = sampleSizePerArm(baseline, mde, EVIDENCE_TIERING.alpha, EVIDENCE_TIERING.power)
  const total = 2 * perArm
  // Must come before the division: a negative exposure would give negative weeks, which would pass
  // as few enough for an A/B test.
  if (weeklyExposure <= 0) {
    const verdict = '这个入口还没有曝光数据：先上埋点看一周真实曝光，判定暂走漏斗前后对比 + 访谈。'
    return { method: 'funnel_interview', perArm, total, weeks: Number.POSITIVE_INFINITY, verdict }
  }
  // 2188 users at 120 a week are 18.2 weeks, so 19, which is over the limit of 8.
  const weeks = Math.ceil(total / weeklyExposure)
  if (weeks <= maxAbWeeks) {
    const verdict = `A/B 可判定：每组 ${perArm} 人、合计 ${total}，按每周 ${weeklyExposure} 人曝光约 ${weeks} 周。`
    return { method: 'ab', perArm, total, weeks, verdict }
  }
  const verdict = `A/B 判不了：要 ${weeks} 周（每组 ${perArm} 人）。改用漏斗前后对比 + 5 例访谈定性归因；要坚持 A/B 就把 MDE 放大到只测大效应。`
  return { method: 'funnel_interview', perArm, total, weeks, verdict }
}

/** For a two-sided test of two proportions. */
export function sampleSizePerArm(baseline: number, mde: number, alpha = 0.05, power = 0.8): number {
  // Both rates must lie strictly between 0 and 1, and the step must be positive, as it is squared
  // and divided by below.
  if (baseline <= 0 || baseline >= 1 || mde <= 0 || baseline + mde >= 1) {
    throw new Error('样本量算不了：基线与 MDE 必须落在 (0,1) 内且相加小于 1')
  }
  const other = baseline + mde
  const mean = (baseline + other) / 2
  const variance = (rate: number) => rate * (1 - rate)
  // The first term takes the pooled rate for both arms, as if there were no difference; the second
  // takes each arm's own. For 0.2 and 0.05 they are about 1.157 and 0.496, and 1.653² / 0.05²
  // rounds up to 1094.
  const deviation =
    normalQuantile(1 - alpha / 2) * Math.sqrt(2 * variance(mean)) +
    normalQuantile(power) * Math.sqrt(variance(baseline) + variance(other))
  return Math.ceil(deviation ** 2 / mde ** 2)
}

// Acklam's rational approximation of the inverse normal distribution.
const CENTRE = {
  over: [
    -3.969683028665376e1, 2.209460984245205e2, -2.759285104469687e2, 1.38357751867269e2, -3.066479806614716e1,
    2.506628277459239,
  ],
  under: [
    -5.447609879822406e1, 1.615858368580409e2, -1.556989798598866e2, 6.680131188771972e1, -1.328068155288572e1, 1,
  ],
}
/**
 * Highest power first, as `polynomial` reads them.
 */
const TAIL = {
  over: [
    -7.784894002430293e-3, -3.223964580411365e-1, -2.400758277161838, -2.549732539343734, 4.374664141464968,
    2.938163982698783,
  ],
  under: [7.784695709041462e-3, 3.224671290700398e-1, 2.445134137142996, 3.754408661907416, 1],
}
/**
 * Belongs to the coefficients: below this share, and above its mirror image, the centre's fraction
 * gives way to the tail's.
 */
const TAIL_BEGINS = 0.02425

export function normalQuantile(p: number): number {
  // Written as a negation so that NaN is refused too.
  if (!(p > 0 && p < 1)) throw new Error('分位数要在 (0,1) 之间')
  // The distribution is symmetric, so the upper tail is the lower one with its sign turned.
  if (p > 1 - TAIL_BEGINS) return -lowerTail(1 - p)
  if (p < TAIL_BEGINS) return lowerTail(p)
  // Measured from the middle, so that 0.5 gives exactly 0.
  const q = p - 0.5
  return (polynomial(CENTRE.over, q * q) * q) / polynomial(CENTRE.under, q * q)
}

function lowerTail(p: number): number {
  const q = Math.sqrt(-2 * Math.log(p))
  return polynomial(TAIL.over, q) / polynomial(TAIL.under, q)
}

function polynomial(coefficients: readonly number[], x: number): number {
  // Horner's scheme: [a, b, c] becomes (a·x + b)·x + c.
  return coefficients.reduce((sum, coefficient) => sum * x + coefficient, 0)
}

export type SrmResult = { chiSquare: number; degreesOfFreedom: number; pValue: number; isMismatch: boolean }

/** Whether the users spread over the variants as they should. If not, the assignment or the reports are broken. */
export function srmCheck(observed: readonly number[], expectedRatio?: readonly number[]): SrmResult {
  const total = sum(observed)
  // A ratio counts only if it has one number for each variant; otherwise an even split is assumed.
  const ratios = expectedRatio?.length === observed.length ? expectedRatio : observed.map(() => 1)
  // Ratios needn't add up to 1: [1, 1] and [50, 50] mean the same. The fallback keeps an empty
  // list from dividing by zero.
  const ratioSum = sum(ratios) || 1
  const deviations = observed.map((count, index) => {
    const expected = (total * (ratios[index] ?? 0)) / ratioSum
    return expected > 0 ? (count - expected) ** 2 / expected : 0
  })
  // For 600 and 400 users of an even split, 100² / 500 twice makes 40.
  const chiSquare = sum(deviations)
  const degreesOfFreedom = Math.max(1, observed.length - 1)
  const pValue = chiSquareUpperTail(chiSquare, degreesOfFreedom)
  return { chiSquare, degreesOfFreedom, pValue, isMismatch: total >= SRM_MIN_USERS && pValue < SRM_ALERT_P }
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0)
}

const MAX_TERMS = 499
const PRECISION = 1e-12
const TINY = 1e-30

/** The regularised upper incomplete gamma function of df/2 and x/2. */
export function chiSquareUpperTail(x: number, df: number): number {
  // Nothing deviates, so the whole distribution lies above; the logarithm below couldn't take 0.
  if (x <= 0) return 1
  // With two degrees of freedom the tail has this exact form.
  if (df === 2) return Math.exp(-x / 2)
  const a = df / 2
  const z = x / 2
  // Worked out in logarithms, since the power and the gamma function could each overflow on their
  // own.
  const factor = Math.exp(-z + a * Math.log(z) - logGamma(a))
  // The series converges fast for small `z`, the fraction for large. The series gives the lower
  // part, hence the subtraction, whose rounding may fall just below 0.
  const tail = z < a + 1 ? 1 - lowerSeries(a, z) * factor : upperFraction(a, z) * factor
  return Math.max(0, tail)
}

/**
 * Each term is the last one times z / (a + n). It ends once a term no longer matters beside the
 * total, and the caller multiplies by the common factor.
 */
function lowerSeries(a: number, z: number): number {
  let term = 1 / a
  let total = term
  for (let n = 1; n <= MAX_TERMS && term >= total * PRECISION; n++) {
    term *= z / (a + n)
    total += term
  }
  return total
}

/** A continued fraction by the modified Lentz method. */
function upperFraction(a: number, z: number): number {
  const awayFromZero = (value: number) => (Math.abs(value) < TINY ? TINY : value)
  // At least 2 here, since the caller comes only with z >= a + 1, so the first division is sound.
  let b = z + 1 - a
  let c = 1 / TINY
  let d = 1 / b
  let result = d
  for (let i = 1; i <= MAX_TERMS; i++) {
    const an = -i * (i - a)
    b += 2
    d = 1 / awayFromZero(an * d + b)
    c = awayFromZero(b + an / c)
    result *= d * c
    // The last step changed the result by less than the precision asked for.
    if (Math.abs(d * c - 1) < PRECISION) break
  }
  return result
}

/**
 * These go with the 7.5 in `logGamma`; neither can be changed without the other.
 */
const LANCZOS = [
  0.99999999999980993, 676.5203681218851, -1259.1392167224028, 771.32342877765313, -176.61502916214059,
  12.507343278686905, -0.13857109526572012, 9.9843695780195716e-6, 1.5056327351493116e-7,
]

export function logGamma(x: number): number {
  // Euler's reflection formula, since the series below is meant for larger arguments. A `df` of 1
  // gives exactly 0.5 and doesn't come this way.
  if (x < 0.5) return Math.log(Math.PI / Math.sin(Math.PI * x)) - logGamma(1 - x)
  const v = x - 1
  const t = v + 7.5
  const series = sum(LANCZOS.map((coefficient, index) => (index === 0 ? coefficient : coefficient / (v + index))))
  return 0.5 * Math.log(2 * Math.PI) + (v + 0.5) * Math.log(t) - t + Math.log(series)
}
