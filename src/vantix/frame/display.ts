// Stored values as they are shown. What the administration app shows alike is in common/format.
import { formatDate, formatRelativeTime, parseServerTime, toDate, type DateValue } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { titlecase } from '@/common/format/wording'
import { readSession } from '@/common/session/session'
import { site } from './siteCaches'
import type { AssetDisplay } from '../records/asset'

type Id = number | string | null | undefined

/** "Ravi Kumar [ Technician ]". Of people who are not on the site's staff, only the signed-in one has a name here; others are their id. */
export function resolveEmployee(id: Id): string {
  const employee = site.employees[id ?? '']
  if (employee) return described(employee.name, employee.designation_name)
  const user = readSession()
  return (user && isSameId(user.id, id) && user.name) || unknownId(id)
}

/** The name alone, for initials and narrow places. */
export const getEmployeeName = (id: Id) => site.employees[id ?? '']?.name ?? unknownId(id)

/** By the team's `_ID`. */
export function resolveTeam(id: Id): string {
  const team = site.teams[id ?? '']
  return team ? described(team.Name, team.Description) : unknownId(id)
}

const described = (name: string, description?: string) => (description ? `${name} [ ${description} ]` : name)

const unknownId = (id: Id) => (/^(0|system)$/i.test(String(id)) ? 'SYSTEM' : String(id ?? ''))

/** A key as a label: "_created_by" as "Created by". */
export const decorate = (key: string) => titlecase(key.replace(/^_/, '').toLowerCase()).replace('_', ' ')

/** Times since 1970 arrive as numbers or as their text, and in seconds when they have ten digits. */
export function parseEpochTime(when: DateValue): DateValue {
  if (when instanceof Date || !/^\d+$/.test(String(when))) return when
  return Number(when) * (String(when).length === 10 ? 1000 : 1)
}

export const fromNow = (when: DateValue) => formatRelativeTime(parseEpochTime(when))

export const timestamp = (when: DateValue, pattern: string) => formatDate(parseEpochTime(when), pattern)

/** The services write their times in UTC. `keepTime` is for those that a client wrote, which are local. */
export const dateToISO = (when: DateValue, keepTime = false) =>
  (keepTime ? toDate : parseServerTime)(when)?.toISOString()

export const onlyAssetLogs = (assets: readonly AssetDisplay[] = []) =>
  assets.filter(({ log, d_logs }) => log && !d_logs)
