import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test } from 'vitest'
import { pause } from '../base/pause'
import { fetchModel } from './modelFetch'
import { startModelService } from './testService'

setFlagsFromString('--expose_gc')
const collectGarbage: () => void = runInNewContext('gc')

test('a stop ends the transfer, also of an answer that has been coming for a while', async () => {
  let tellClosed = () => {}
  const isClosed = new Promise<void>((resolve) => (tellClosed = resolve))
  const { baseUrl } = await startModelService([
    (response) => response.on('close', tellClosed).writeHead(200).write('The first words'),
  ])
  const stop = new AbortController()
  const reply = await fetchModel(baseUrl, { method: 'POST', body: '{}', signal: stop.signal })
  const reading = reply.text()
  reading.catch(() => {})
  for (let round = 0; round < 3; round++) {
    await pause(20)
    collectGarbage()
  }
  stop.abort()
  await isClosed
  await expect(reading).rejects.toThrow('aborted')
})
