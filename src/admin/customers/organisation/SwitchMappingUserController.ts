import { decodedList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { laidOver } from '@/common/screen/laidOver'
import { withDecoded } from '@/common/society/jsonFields'
import { isSet, type Flag } from '@/common/society/records'
import { ask } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Screen } from '@/admin/shell/Screen'

export interface AccountGroup {
  id: number
  active?: Flag
  /** A text is a list that could not be read. */
  users?: string[] | string | null
}

function readGroup(sent: object): AccountGroup {
  const group = withDecoded<AccountGroup>(sent, ['users'])
  return group.users instanceof Object ? { ...group, users: decodedList(group.users) } : group
}

async function getGroups(): Promise<unknown> {
  const reply = await DataService.getRequest('getuseraccountgroup')
  return isList(reply) ? rowsOf<object>(reply).rows.map(readGroup) : reply
}

export const accountsOf = (group?: AccountGroup) => [group?.users ?? []].flat()
const formOf = ({ users, active }: AccountGroup) => ({ users, active: Number(isSet(active)) })

/** Account groups: the accounts of one person, who can switch between them after signing in. */
export class SwitchMappingUserController extends Screen {
  readonly groups = this.has(new LoadedList<AccountGroup>(getGroups))

  override start(): void {
    this.groups.table.sort = { key: 'id', descending: true }
    void this.groups.load()
  }

  /** The dialog of a listed group, or of a new one. */
  async editSwitcherUser(group?: AccountGroup): Promise<void> {
    await ask({
      heading: LANG.LINKED_ACCOUNTS,
      fields: {
        userList: {
          type: 'lines',
          label: LANG.USERS,
          hint: LANG.ACCOUNTS_OF_ONE_PERSON,
          value: accountsOf(group).join(','),
          needed: true,
        },
        active: { type: 'checkbox', label: LANG.ACTIVE, value: !group || isSet(group.active) },
      },
      ok: LANG.SAVE,
      save: ({ userList, active }) => this.onFormSubmit(userList, active, group),
    })
  }

  private async onFormSubmit(entered: string, active: boolean, group?: AccountGroup): Promise<boolean> {
    const typed = entered === group?.users ? entered : entered.trim().split(/\s*[,\n]\s*/)
    const userList = entered.includes('\n') ? [typed].flat().join(',') : entered
    const form = { users: typed, active: Number(active) }
    const save = async () => {
      if (!group) return DataService.postRequest('adduseraccountgroup', { userList, ...form })
      const now = await this.groups.current(group)
      const changed = { ...now, ...laidOver<object>(formOf(now), formOf(group), form) }
      const list = changed.users === typed ? userList : accountsOf(changed).join(',')
      return DataService.putRequest('updateuseraccountgroup', { ...changed, userList: list })
    }
    if (!(await this.send(`save ${group?.id}`, save))) return false
    void this.groups.reload()
    return true
  }
}
