// What `npm run forms` does.

import fs from 'node:fs'
import path from 'node:path'
import { describeFormAssetGap } from '../../shared/forms/formCorpus'
import { makeForms } from './makeForms'

const folder = path.resolve('data/forms')

async function run(): Promise<void> {
  const files = await makeForms(path.join(folder, 'official'))
  for (const kind of ['schemas', 'templates']) fs.rmSync(path.join(folder, kind), { recursive: true, force: true })
  for (const [name, bytes] of files) {
    fs.mkdirSync(path.dirname(path.join(folder, name)), { recursive: true })
    fs.writeFileSync(path.join(folder, name), bytes)
  }
  const countFiles = (kind: string) => fs.readdirSync(path.join(folder, kind)).length
  const counts = { schemaCount: countFiles('schemas'), templateCount: countFiles('templates') }
  console.log(describeFormAssetGap({ officialCount: files.size / 2, ...counts }).text)
}

void run()
