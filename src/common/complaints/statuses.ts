import { LANG } from '../language/texts'
import { isFlagSet, type Constant, type SocietyConfigurations } from '../society/records'
import type { Tone } from '../toast'

/** The statuses that every society has, in the order in which a complaint usually gets them. */
const STATUS_DETAILS = new Map<string, { label: string; tone?: Tone }>([
  ['Open', { label: LANG.OPEN, tone: 'error' }],
  ['WIP', { label: LANG.IN_PROGRESS, tone: 'info' }],
  ['Hold', { label: LANG.ON_HOLD, tone: 'warning' }],
  ['Reopen', { label: LANG.RE_OPEN, tone: 'error' }],
  ['Resolved', { label: LANG.RESOLVED, tone: 'success' }],
  ['Closed', { label: LANG.CLOSED, tone: 'success' }],
  ['Cancel', { label: LANG.CANCELLED }],
])

export const BUILT_IN_STATUSES = [...STATUS_DETAILS.keys()]

export const getStatusLabel = (status: string) => STATUS_DETAILS.get(status)?.label ?? status
export const getStatusTone = (status: string) => STATUS_DETAILS.get(status)?.tone

export const isFinished = (status: string) => ['Resolved', 'Closed', 'Cancel'].includes(status)

/** The built-in statuses that can follow each status. After a status that is missing here, every status is possible. */
const NEXT_STATUSES = new Map([
  ['Open', ['WIP', 'Cancel', 'Hold', 'Closed']],
  ['Hold', ['Cancel', 'WIP', 'Closed']],
  ['WIP', ['Cancel', 'Hold', 'Closed']],
  ['Reopen', ['WIP', 'Cancel', 'Hold', 'Closed']],
  ['Cancel', ['Reopen']],
  ['Closed', ['Reopen']],
])

export interface StatusRules {
  /** The society's constants. They include its complaint statuses, in the order in which the app offers them. */
  constants: readonly Constant[]
  configuration?: SocietyConfigurations
  isResident: boolean
  /** Whether the user has the update right for this module. With "COMREP", residents can reopen closed complaints. */
  hasUpdateRight: (module: 'RESCLS' | 'COMREP') => boolean
}

export function getNextStatuses(currentStatus: string, rules: StatusRules): string[] {
  if (isStatusLocked(currentStatus, rules)) return []
  const nextStatuses = rules.constants
    .filter(({ type }) => type === 'complaintstatus')
    .filter(({ name, custom }) => isFlagSet(custom) || (NEXT_STATUSES.get(currentStatus)?.includes(name) ?? true))
    .map(({ name }) => name)
    // Unlike other rights, RESCLS forbids something: a user who has it can't close complaints.
    .filter((name) => name !== 'Closed' || !rules.hasUpdateRight('RESCLS'))
  return rules.isResident && nextStatuses.length > 1 ? [...new Set([nextStatuses[0]!, 'Resolved'])] : nextStatuses
}

function isStatusLocked(status: string, { configuration, isResident, hasUpdateRight }: StatusRules): boolean {
  if (status === 'Cancel') return !isFlagSet(configuration?.closed_com_job_card)
  return status === 'Closed' && !isFlagSet(configuration?.reopen_complaint) && !(isResident && hasUpdateRight('COMREP'))
}
