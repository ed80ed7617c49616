import { LANG } from '../language/texts'
import { isFlagSet, type Constant, type SocietyConfigurations } from '../society/records'
import type { Tone } from '../toast'

/** The statuses that every society has, in the order of a complaint's life. */
const BUILT_IN = new Map<string, { label: string; tone?: Tone }>([
  ['Open', { label: LANG.OPEN, tone: 'error' }],
  ['WIP', { label: LANG.IN_PROGRESS, tone: 'info' }],
  ['Hold', { label: LANG.ON_HOLD, tone: 'warning' }],
  ['Reopen', { label: LANG.RE_OPEN, tone: 'error' }],
  ['Resolved', { label: LANG.RESOLVED, tone: 'success' }],
  ['Closed', { label: LANG.CLOSED, tone: 'success' }],
  ['Cancel', { label: LANG.CANCELLED }],
])

export const BUILT_IN_STATUSES = [...BUILT_IN.keys()]

export const getStatusLabel = (status: string) => BUILT_IN.get(status)?.label ?? status
export const getStatusTone = (status: string) => BUILT_IN.get(status)?.tone

/** Nobody is working on it any more. */
export const isFinished = (status: string) => ['Resolved', 'Closed', 'Cancel'].includes(status)

/** The built-in statuses that may follow each status. Any may follow one that is not listed here. */
const NEXT = new Map([
  ['Open', ['WIP', 'Cancel', 'Hold', 'Closed']],
  ['Hold', ['Cancel', 'WIP', 'Closed']],
  ['WIP', ['Cancel', 'Hold', 'Closed']],
  ['Reopen', ['WIP', 'Cancel', 'Hold', 'Closed']],
  ['Cancel', ['Reopen']],
  ['Closed', ['Reopen']],
])

export interface StatusRules {
  /** The society's constants in their stored order, which the offer keeps. */
  constants: readonly Constant[]
  configuration?: SocietyConfigurations
  isResident: boolean
  /** Whether the user holds a module's update right. */
  updates: (module: 'RESCLS' | 'COMREP') => boolean
}

/** The statuses to which a user may move a complaint. */
export function getNextStatuses(current: string, rules: StatusRules): string[] {
  if (isFinal(current, rules)) return []
  const offered = rules.constants
    .filter(({ type }) => type === 'complaintstatus')
    .filter(({ name, custom }) => isFlagSet(custom) || (NEXT.get(current)?.includes(name) ?? true))
    .map(({ name }) => name)
    // RESCLS is a restriction: a user who holds it may not close complaints.
    .filter((name) => name !== 'Closed' || !rules.updates('RESCLS'))
  return rules.isResident && offered.length > 1 ? [...new Set([offered[0]!, 'Resolved'])] : offered
}

function isFinal(status: string, { configuration, isResident, updates }: StatusRules): boolean {
  if (status === 'Cancel') return !isFlagSet(configuration?.closed_com_job_card)
  return status === 'Closed' && !isFlagSet(configuration?.reopen_complaint) && !(isResident && updates('COMREP'))
}
