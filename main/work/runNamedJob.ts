import { findJob, type JobContext } from './jobs'

export async function runNamedJob(name: string, input: unknown, context: JobContext): Promise<unknown> {
  const job = await findJob(name)
  if (!job) throw new Error(`No such job: ${name}`)
  return job(input, context)
}
