// How a row of the tables of operations and events is written. Each area has its tables beside its types, in
// `shared/<area>/operations.ts`; `shared/operations.ts` joins them.

export type Operation<Call = unknown> = {
  channel: string
  /** After a success the other windows load their data again. */
  announced: boolean
  isTask?: true
  /** Several such tasks run side by side, told apart by this. Without it a new one stops the old. */
  taskKey?: (...args: never[]) => string
  /** Each window may run one of its own. */
  isOfWindow?: boolean
  /** What it brings is for the whole program: it goes on when its page closes. */
  outlivesPage?: boolean
  /** Only a type, never set. */
  call?: Call
}

/** Answers, and changes nothing that another window shows. */
export function request<Call>(channel: string): Operation<Call> {
  return { channel, announced: false }
}

/** Makes the other windows load their data again. */
export function change<Call>(channel: string): Operation<Call> {
  return { channel, announced: true }
}

type TaskOptions<Call> = {
  announced?: boolean
  outlivesPage?: boolean
  isOfWindow?: boolean
  taskKey?: Call extends (...args: infer Args) => unknown ? (...args: Args) => string : never
}

/** Takes long: its handler gets a `Task` before its arguments. */
export function task<Call>(channel: string, options: TaskOptions<Call> = {}): Operation<Call> & { isTask: true } {
  return { channel, announced: false, ...options, isTask: true }
}

let tasks = 0
/** For tasks that stop no other of their kind, in whatever window. */
export const sideBySide = { taskKey: () => String(tasks++) }

/** An event that the main process tells the pages. */
export function pushed<Listener>(channel: string): { channel: string; listener?: Listener } {
  return { channel }
}

type Table = Record<string, Operation>
// biome-ignore lint/suspicious/noExplicitAny: `any` is what lets every argument list match.
type AnyCall = (...args: any[]) => unknown
/** The call of each row. */
export type CallsOf<Rows extends Table> = {
  [Name in keyof Rows]: Extract<NonNullable<Rows[Name]['call']>, AnyCall>
}
export type Later<Call extends AnyCall> = (...args: Parameters<Call>) => Promise<ReturnType<Call>>
