// Formats stored values for the maintenance side. Formats that the administration app also uses are in common/format.
import { formatDate, formatRelativeTime, parseServerTime, toDate, type DateValue } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { titlecase } from '@/common/format/wording'
import { readSession } from '@/common/session/session'
import { site } from './siteCaches'
import type { AssetSummary } from '../records/asset'

type Id = number | string | null | undefined

/**
 * Returns the name with the designation, such as "Ravi Kumar [ Technician ]". People who are not on the site's staff
 * are shown by their id, except for the signed-in user.
 */
export function resolveEmployee(id: Id): string {
  const employee = site.employees[id ?? '']
  if (employee) return formatWithDetail(employee.name, employee.designation_name)
  const user = readSession()
  return (user && isSameId(user.id, id) && user.name) || formatUnknownId(id)
}

/** Returns only the name, for initials and narrow places. */
export const getEmployeeName = (id: Id) => site.employees[id ?? '']?.name ?? formatUnknownId(id)

/** `id` is the `_ID` of the team. */
export function resolveTeam(id: Id): string {
  const team = site.teams[id ?? '']
  return team ? formatWithDetail(team.Name, team.Description) : formatUnknownId(id)
}

const formatWithDetail = (name: string, description?: string) => (description ? `${name} [ ${description} ]` : name)

const formatUnknownId = (id: Id) => (/^(0|system)$/i.test(String(id)) ? 'SYSTEM' : String(id ?? ''))

/** A key as a label: "_created_by" as "Created by". */
export const decorate = (key: string) => titlecase(key.replace(/^_/, '').toLowerCase()).replace('_', ' ')

/** A number with ten digits is in seconds, any other number in milliseconds. Other formats stay unchanged. */
export function toMillisecondsIfEpoch(when: DateValue): DateValue {
  if (when instanceof Date || !/^\d+$/.test(String(when))) return when
  return Number(when) * (String(when).length === 10 ? 1000 : 1)
}

export const fromNow = (when: DateValue) => formatRelativeTime(toMillisecondsIfEpoch(when))

export const timestamp = (when: DateValue, pattern: string) => formatDate(toMillisecondsIfEpoch(when), pattern)

/** Times from the services are in UTC. Set `keepTime` for times that an app has written, because these are local. */
export const dateToISO = (when: DateValue, keepTime = false) =>
  (keepTime ? toDate : parseServerTime)(when)?.toISOString()

export const onlyAssetLogs = (assets: readonly AssetSummary[] = []) =>
  assets.filter(({ log, d_logs }) => log && !d_logs)
