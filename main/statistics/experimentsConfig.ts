// Which experiments run: what the maker's gateway said last, kept in a file, else what ships with the program.

import {
  activeExperiments,
  assignAll,
  BUILTIN_EXPERIMENTS,
  type ExperimentAssignments,
  type ExperimentConfig,
  sanitizeExperimentConfigs,
} from '../../shared/statistics/experiments'
import { gatewayBaseUrl } from '../ai/gateway'
import { settingsFile } from '../base/settingsFile'
import { anonId } from './telemetry'

const FETCH_TIMEOUT_MS = 10_000

const cacheFile = settingsFile('experiments-config.json', sanitizeExperimentConfigs)
/** Undefined until the file was looked at, null when it holds nothing sound. */
let held: ExperimentConfig[] | null | undefined

export function currentExperimentConfigs(): ExperimentConfig[] {
  if (held === undefined) held = readCache()
  return held ?? BUILTIN_EXPERIMENTS
}

export function experimentAssignments(): ExperimentAssignments {
  return assignAll(anonId(), activeExperiments(currentExperimentConfigs()))
}

/** Once a start. Never fails: without an answer everything stays as it was. The request says nothing of the user. */
export async function refreshExperimentsConfig(): Promise<void> {
  const base = gatewayBaseUrl()
  if (!base) return
  try {
    const response = await fetch(`${base}/experiments`, { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS) })
    if (!response.ok) return
    const answer = (await response.json()) as { experiments?: unknown } | null
    const configs = sanitizeExperimentConfigs(answer?.experiments)
    if (!configs) {
      console.error('实验配置整包拒收：形状不合法，或违反串行纪律（多于一个 active）。沿用缓存或内置配置。')
      return
    }
    held = configs
    cacheFile.change(() => configs)
  } catch {
    // Offline, or the disk is full: what is held stays in force.
  }
}

function readCache(): ExperimentConfig[] | null {
  try {
    return cacheFile.read()
  } catch {
    return null
  }
}
