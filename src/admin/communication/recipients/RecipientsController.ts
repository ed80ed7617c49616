import { ignoreFailure } from '@/common/http/quietly'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type UserEntry } from '@/common/society/records'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { currentMembers, getMembership, memberIdsIn, userGroups } from '../groups/userGroups'
import { chosenUnits, nobody, type Recipients } from './recipients'

/** The part of a composer that `RecipientPicker` draws. */
export class RecipientsController extends Controller {
  chosen: Recipients = nobody()
  /** Member ids by group id. A group whose members could not be read is missing, and adds nobody. */
  private allGroups: Record<number, number[] | undefined> = {}

  /** Without the members of groups, who need not have a unit. */
  get units(): UserEntry[] {
    return chosenUnits(this.chosen)
  }

  get count(): number {
    return new Set(this.idsOf(this.chosen).map(Number)).size
  }

  /** The names of the chosen groups whose members are not known. */
  get unknownGroups(): string[] {
    return this.loading ? [] : this.chosen.groups.filter((id) => !this.allGroups[id]).map(userGroups.getName)
  }

  change(chosen: Recipients): void {
    this.chosen = chosen
  }

  clear(): void {
    this.chosen = nobody()
  }

  /** For a composer that offers groups. */
  async getGroups(): Promise<void> {
    const groups = await this.latestResult('groups', ignoreFailure(userGroups.load()))
    await Promise.all(groups?.map(({ id }) => this.getMembers(id)) ?? [])
  }

  /** For sending. People join and leave groups, so the chosen ones are read again. One chosen in two ways comes twice. */
  async userIds(): Promise<number[]> {
    const { chosen } = this
    await Promise.all(chosen.groups.map(async (id) => (this.allGroups[id] = await currentMembers(id))))
    return this.idsOf(chosen)
  }

  async selectMultiple(): Promise<void> {
    const users = globalCons.users ?? []
    const picked = await chooseFromList({
      heading: LANG.SELECT_MULTIPLE,
      list: users,
      pick: 'many',
      picked: users.filter(({ id }) => this.chosen.users.includes(id)),
      label: (user) => `${user.flat_no} - ${user.name}`,
      detail: ({ tenant, phone_no, email }) =>
        [isFlagSet(tenant) ? LANG.TENANT : LANG.OWNER, phone_no, email].filter(Boolean).join(' · '),
    })
    if (picked) this.chosen.users = picked.map(({ id }) => id)
  }

  private idsOf(chosen: Recipients): number[] {
    return [...chosenUnits(chosen).map(({ id }) => id), ...chosen.groups.flatMap((id) => this.allGroups[id] ?? [])]
  }

  private async getMembers(id: number): Promise<void> {
    const ids = memberIdsIn(await this.latestResult(`members ${id}`, ignoreFailure(getMembership(id))))
    if (ids) this.allGroups[id] = ids
  }
}
