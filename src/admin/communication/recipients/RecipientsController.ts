import { ignoreFailure } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type UserEntry } from '@/common/society/records'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { loadCurrentMemberIds, loadMembership, parseMemberIds, userGroups } from '../groups/userGroups'
import { getSelectedUnits, createEmptySelection, type Recipients } from './recipients'

export class RecipientsController extends Controller {
  selection: Recipients = createEmptySelection()
  /** The member ids of each group. A group is missing here if its members could not be loaded. */
  private allGroups: Record<number, number[] | undefined> = {}

  /**
   * The chosen units, and the units of the chosen towers and cluster. Members of groups are left out, because they may
   * have no unit.
   */
  get selectedUnits(): UserEntry[] {
    return getSelectedUnits(this.selection)
  }

  get recipientCount(): number {
    return new Set(this.getUserIds(this.selection).map(Number)).size
  }

  /** The names of the chosen groups whose members could not be loaded. */
  get unknownGroupNames(): string[] {
    return this.loading ? [] : this.selection.groups.filter((id) => !this.allGroups[id]).map(userGroups.getName)
  }

  setSelection(selection: Recipients): void {
    this.selection = selection
  }

  clearSelection(): void {
    this.selection = createEmptySelection()
  }

  /** Only the screen for notices calls this, because campaigns can't be sent to groups. */
  async getGroups(): Promise<void> {
    const groups = await this.getResultIfLatest('groups', ignoreFailure(userGroups.load()))
    await Promise.all(groups?.map(({ id }) => this.loadGroupMembers(id)) ?? [])
  }

  /**
   * Loads the members of the chosen groups again, because people join and leave. The result contains a user's id twice
   * if the user is in two groups, or in a group and in a chosen unit.
   */
  async loadUserIds(): Promise<number[]> {
    const { selection } = this
    await Promise.all(selection.groups.map(async (id) => (this.allGroups[id] = await loadCurrentMemberIds(id))))
    return this.getUserIds(selection)
  }

  async openUserChoice(): Promise<void> {
    const users = globalCons.users ?? []
    const pickedUsers = await chooseFromList({
      heading: LANG.SELECT_MULTIPLE,
      list: users,
      pick: 'many',
      picked: users.filter(({ id }) => this.selection.users.includes(id)),
      label: (user) => `${user.flat_no} - ${user.name}`,
      detail: ({ tenant, phone_no, email }) =>
        [isFlagSet(tenant) ? LANG.TENANT : LANG.OWNER, phone_no, email].filter(Boolean).join(' · '),
    })
    if (pickedUsers) this.selection.users = pickedUsers.map(({ id }) => id)
  }

  private getUserIds(selection: Recipients): number[] {
    return [
      ...getSelectedUnits(selection).map(({ id }) => id),
      ...selection.groups.flatMap((id) => this.allGroups[id] ?? []),
    ]
  }

  private async loadGroupMembers(groupId: number): Promise<void> {
    const ids = parseMemberIds(
      await this.getResultIfLatest(`members ${groupId}`, ignoreFailure(loadMembership(groupId))),
    )
    if (ids) this.allGroups[groupId] = ids
  }
}
