import { parseJsonList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/laidOver'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '@/admin/shell/Screen'

export interface AccountGroup {
  id: number
  active?: Flag
  /** A text is a list that could not be read. */
  users?: string[] | string | null
}

function readGroup(sent: object): AccountGroup {
  const group = parseJsonFields<AccountGroup>(sent, ['users'])
  return group.users instanceof Object ? { ...group, users: parseJsonList(group.users) } : group
}

async function getGroups(): Promise<unknown> {
  const reply = await DataService.getRequest('getuseraccountgroup')
  return containsList(reply) ? parseListReply<object>(reply).rows.map(readGroup) : reply
}

export const accountsOf = (group?: AccountGroup) => [group?.users ?? []].flat()
const formOf = ({ users, active }: AccountGroup) => ({ users, active: Number(isFlagSet(active)) })

/** Account groups: the accounts of one person, who can switch between them after signing in. */
export class SwitchMappingUserController extends AdminScreen {
  readonly groups = this.addController(new LoadedList<AccountGroup>(getGroups))

  override start(): void {
    this.groups.table.sort = { key: 'id', descending: true }
    void this.groups.load()
  }

  /** The dialog of a listed group, or of a new one. */
  async editSwitcherUser(group?: AccountGroup): Promise<void> {
    await askQuestion({
      heading: LANG.LINKED_ACCOUNTS,
      fields: {
        userList: {
          type: 'lines',
          label: LANG.USERS,
          hint: LANG.ACCOUNTS_OF_ONE_PERSON,
          initialValue: accountsOf(group).join(','),
          required: true,
        },
        active: { type: 'checkbox', label: LANG.ACTIVE, initialValue: !group || isFlagSet(group.active) },
      },
      okLabel: LANG.SAVE,
      onSave: ({ userList, active }) => this.onFormSubmit(userList, active, group),
    })
  }

  private async onFormSubmit(entered: string, active: boolean, group?: AccountGroup): Promise<boolean> {
    const typed = entered === group?.users ? entered : entered.trim().split(/\s*[,\n]\s*/)
    const userList = entered.includes('\n') ? [typed].flat().join(',') : entered
    const form = { users: typed, active: Number(active) }
    const save = async () => {
      if (!group) return DataService.postRequest('adduseraccountgroup', { userList, ...form })
      const now = await this.groups.loadCurrentVersion(group)
      const changed = { ...now, ...mergeChanges<object>(formOf(now), formOf(group), form) }
      const list = changed.users === typed ? userList : accountsOf(changed).join(',')
      return DataService.putRequest('updateuseraccountgroup', { ...changed, userList: list })
    }
    if (!(await this.sendWrite(`save ${group?.id}`, save))) return false
    void this.groups.reload()
    return true
  }
}
