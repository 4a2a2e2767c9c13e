// For tests of texts that were made to freeze the program. What else runs on the machine doesn't count.

/** The processor time that the call takes, in milliseconds. */
export function measureCpu(run: () => void): number {
  const before = process.cpuUsage()
  run()
  const { user, system } = process.cpuUsage(before)
  return (user + system) / 1000
}
