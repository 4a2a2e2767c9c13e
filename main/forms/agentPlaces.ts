// The lawyer, as the client's power of attorney names him. What the settings say of him comes first; agents in other papers may
// be the other side's.

import type { Asked } from '../../shared/forms/asked'
import type { FormSlot } from '../../shared/forms/formTypes'
import type { PlacedFact } from './formMatching'
import type { PaperKind } from './paperKind'
import type { PaperPeople, PaperPerson, Told } from './paperPeople'
import { hasRole, isSameName, type PartyGroup } from './partyPlaces'

type AgentFact = Extract<Asked, { of: 'agent' }>['fact']

export const CLIENT_ROLES = ['委托人', '委托单位']
const AGENT_ROLES = ['受委托人', '受托人', '被委托人', '受托', '委托诉讼代理人']

/**
 * Only the first party group counts as the client. Each fact comes back with the agent's name as
 * its owner.
 */
export function placeAgent(
  slots: FormSlot[],
  [client]: PartyGroup[],
  { persons }: PaperPeople,
  { text, paperKind }: { text: string; paperKind: PaperKind },
): PlacedFact[] {
  // If the form already names the client, the paper's principal must bear that name. Otherwise any
  // named principal will do.
  const givesPower = persons.some(
    (person) => hasRole(person, CLIENT_ROLES) && (!client?.name || isSameName(person.name, client.name)),
  )
  const agents = persons.filter(
    (person) => person.name !== '' && (hasRole(person, AGENT_ROLES) || person.told.has('firm')),
  )
  // Someone with a firm or the post 律师 goes before an agent listed earlier, who may be a relative
  // or an employee.
  const agent = agents.find(({ told }) => told.has('firm') || told.get('post')?.value === '律师') ?? agents[0]
  if (paperKind.kind !== 'power' || !givesPower || !agent) return []
  return slots.flatMap((slot) => {
    const told = slot.asks?.of === 'agent' ? readFact(slot.asks.fact, agent, text) : undefined
    // A field with fixed options takes the value only if it is one of them, and otherwise gets
    // nothing.
    return told && (!slot.options || slot.options.includes(told.value)) ? [{ slot, ...told, owner: agent.name }] : []
  })
}

function readFact(fact: AgentFact, { name, offset, told }: PaperPerson, text: string): Told | undefined {
  switch (fact) {
    case 'name':
      return { value: name, offset }
    case 'firm':
      return told.get('firm') ?? told.get('employer')
    case 'title':
      return told.get('post')
    case 'phone':
      return told.get('phone')
    case 'powers':
      return readPowers(name, text)
  }
}

/** Each agent may have his own. Without any such right, 全权代理 too is a general power. */
function readPowers(name: string, text: string): Told | undefined {
  // The heading 授权委托书 holds 授权 too, even when spaced out, and would be taken for the grant.
  const lines = text.split('\n').filter((line) => /权限|代为|授权/.test(line) && !/^\s*授\s*权\s*委/.test(line))
  // Without a line that names the agent, only one with 权限 will do: 代为 or 授权 alone may speak of
  // somebody else.
  const line = lines.find((other) => other.includes(name)) ?? lines.find((other) => /权限/.test(other))
  if (!line) return undefined
  // Boxes left empty go with their words: □一般授权 ☑特别授权 keeps only the second.
  const granted = line.replace(/□\s*[^\s□☑]+/g, '')
  const isSpecial = /特别(?:授权|代理)|承认|放弃|变更|和解|提起反诉|提起上诉/.test(granted)
  const isGeneral = /一般(?:授权|代理)|全权/.test(granted)
  // Special rights win: 一般授权，代为和解 gives 特别授权.
  const value = isSpecial ? '特别授权' : isGeneral ? '一般授权' : ''
  // The offset is sought with the whole line, as the text without its empty boxes may not occur in
  // the paper.
  return value ? { value, offset: text.indexOf(line) } : undefined
}
