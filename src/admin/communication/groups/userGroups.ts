// The groups that can receive notices. A group's name is stored as a `Constant`, and its members in another record.
import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { loadOrThrow } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { hasNoError, UserFacingError, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { createLookUp } from '@/common/society/LookUpList'
import type { Constant } from '@/common/society/records'

type MembershipReply = ApiReply<{ group_id: number; user_id?: unknown } | null>

export const userGroups = createLookUp<Constant>('userGroups', () => DataService.getRequest('constantBySociety/group'))

export const loadMembership = (groupId: number | string) =>
  DataService.getRequest<MembershipReply>(encodedPath`group-management/groups/${groupId}/users`)

/** Returns undefined if the members are unknown, and an empty list if the group has no record of members yet. */
export function parseMemberIds(reply: MembershipReply | undefined): number[] | undefined {
  if (!hasNoError(reply) && !meansNoData(reply)) return undefined
  const storedMembers = reply?.data?.user_id
  if (!storedMembers) return []
  const parsedMembers = parseJsonObject<{ user_ids?: unknown }>(storedMembers)
  if (parsedMembers && !Object.keys(parsedMembers).length) return []
  return getRowsIfList(parsedMembers?.user_ids)?.map(Number)
}

export async function loadCurrentMemberIds(groupId: number): Promise<number[]> {
  const ids = parseMemberIds(await loadOrThrow(loadMembership(groupId)))
  if (!ids) throw new UserFacingError(`${userGroups.getName(groupId)}: ${LANG.COULD_NOT_LOAD}`)
  return ids
}
