import { type JobContext, jobs } from './jobs'

/** `runJob` has checked the pair of name and input. */
export async function runNamedJob(name: string, input: unknown, context: JobContext): Promise<unknown> {
  const job = (jobs as Record<string, (input: unknown, context: JobContext) => unknown>)[name]
  if (!job) throw new Error(`No such job: ${name}`)
  return job(input, context)
}
