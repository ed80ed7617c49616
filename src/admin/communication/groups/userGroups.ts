// The groups to which notices are addressed: constants of the society, each with one membership record.
import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import { readBeforeWrite } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { isNoError, RefusedError, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/Loaded'
import { createLookUp } from '@/common/society/lookUp'
import type { Constant } from '@/common/society/records'

type MembershipReply = ApiReply<{ group_id: number; user_id?: unknown } | null>

export const userGroups = createLookUp<Constant>('userGroups', () => DataService.getRequest('constantBySociety/group'))

export const getMembership = (groupId: number | string) =>
  DataService.getRequest<MembershipReply>(encodedPath`group-management/groups/${groupId}/users`)

/** Undefined when the reply does not tell who the members are. A group that never had any has no record. */
export function memberIdsIn(reply: MembershipReply | undefined): number[] | undefined {
  if (!isNoError(reply) && !meansNoData(reply)) return undefined
  const held = reply?.data?.user_id
  if (!held) return []
  const record = parseJsonObject<{ user_ids?: unknown }>(held)
  if (record && !Object.keys(record).length) return []
  return getRowsIfList(record?.user_ids)?.map(Number)
}

/** The members as they are now, for a write that rests on them. Refuses when they can't be read. */
export async function currentMembers(groupId: number): Promise<number[]> {
  const ids = memberIdsIn(await readBeforeWrite(getMembership(groupId)))
  if (!ids) throw new RefusedError(`${userGroups.getName(groupId)}: ${LANG.COULD_NOT_LOAD}`)
  return ids
}
