// Recognises the text of images on this machine, by a program built on the operating system's own recognition. It comes
// with an installer that has it; where it is missing, scans can't be read. No image leaves the machine here.

import { execFile } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { mendBrackets } from './commonCharacters'
import { decodeText } from './decodeText'
import { closeSpacedText } from './spacedText'

export type OcrResult = {
  text: string
  /** From 0 to 1, or -1 when the program tells none. */
  confidence: number
  engine: string
  lines: number
}

export type LocalOcrEngine = { kind: 'macos' | 'windows' | 'none'; command: string }

/** Where an image is read. */
export type OcrEngine = 'local' | 'cloud'

export const NO_LOCAL_OCR = '这个系统上还没有本机文字识别。'
const TIME_LIMIT_MS = 120_000
const MAX_OUTPUT_BYTES = 8 * 1024 * 1024

let findEngine = findInstalledEngine

/** Replaces what looks for the program. It is asked anew for every image. */
export function setLocalOcrEngineProbe(probe: () => LocalOcrEngine): void {
  findEngine = probe
}

export function isLocalOcrAvailable(): boolean {
  return findEngine().kind !== 'none'
}

/** Throws a sentence for the user. */
export async function recognizeLocally(imagePath: string, signal?: AbortSignal): Promise<OcrResult> {
  const engine = findEngine()
  if (engine.kind === 'none') throw new Error(NO_LOCAL_OCR)
  const { code, output, problem } = await runProgram(makeCommand(engine, imagePath), signal)
  // The program words its failure for the user.
  if (code !== 0) throw new Error(problem.trim() || '本机文字识别没有跑通。换一张清晰些的图片，或改用云端识别。')
  return readOutput(output)
}

/** In the project while the program is being built, else among the program's resources. */
function findInstalledEngine(): LocalOcrEngine {
  const built = path.resolve(__dirname, '../../build/ocr')
  const installed = path.join(process.resourcesPath ?? '', 'ocr')
  const places: Partial<Record<NodeJS.Platform, [LocalOcrEngine['kind'], ...string[]]>> = {
    darwin: ['macos', path.join(built, 'bin/KestraneOCR'), path.join(installed, 'KestraneOCR')],
    win32: ['windows', path.join(built, 'win-ocr.ps1'), path.join(installed, 'win-ocr.ps1')],
  }
  const [kind, ...commands] = places[process.platform] ?? ['none']
  const command = commands.find((place) => fs.existsSync(place))
  return command ? { kind, command } : { kind: 'none', command: '' }
}

function makeCommand({ kind, command }: LocalOcrEngine, imagePath: string): [program: string, args: string[]] {
  if (kind === 'macos') return [command, [imagePath, 'zh-Hans,en-US']]
  return ['powershell.exe', ['-NoProfile', '-ExecutionPolicy', 'Bypass', '-File', command, '-ImagePath', imagePath]]
}

type ProgramEnd = { code: number; output: string; problem: string }

function runProgram([program, args]: [string, string[]], signal?: AbortSignal): Promise<ProgramEnd> {
  const options = {
    timeout: TIME_LIMIT_MS,
    killSignal: 'SIGKILL',
    maxBuffer: MAX_OUTPUT_BYTES,
    signal,
    windowsHide: true,
    encoding: 'buffer',
  } as const
  return new Promise((resolve) => {
    execFile(program, args, options, (error, output, problem) => {
      // A program that is missing, was stopped or said too much has no exit code of its own.
      const code = typeof error?.code === 'number' ? error.code : Number(Boolean(error))
      // PowerShell speaks the system's encoding until a script tells it otherwise.
      resolve({ code, output: decodeText(output), problem: decodeText(problem) })
    })
  })
}

/** Unreadable output is a failure, never a page without text. */
function readOutput(output: string): OcrResult {
  const { text, confidence, engine, lines } = asRecord(parseJson(output))
  if (typeof text !== 'string' || typeof confidence !== 'number') {
    throw new Error('文字识别的结果读不出来。重试一次；连续如此请反馈这份文件的情况。')
  }
  const written = text.split('\n').map(mendBrackets)
  return {
    text: closeSpacedText(written).join('\n'),
    confidence,
    engine: typeof engine === 'string' ? engine : 'local',
    lines: typeof lines === 'number' ? lines : written.filter((line) => line.trim()).length,
  }
}
