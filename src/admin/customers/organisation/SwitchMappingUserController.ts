import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { parseJsonFields } from '@/common/society/jsonFields'
import { isFlagSet, type Flag } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '@/admin/shell/AdminScreen'

export interface AccountGroup {
  id: number
  active?: Flag
  /** If the service's list can't be parsed, this is the unparsed text. */
  users?: string[] | string | null
}

function parseAccountGroup(record: object): AccountGroup {
  const group = parseJsonFields<AccountGroup>(record, ['users'])
  return group.users instanceof Object ? { ...group, users: parseJsonList(group.users) } : group
}

async function getGroups(): Promise<unknown> {
  const reply = await DataService.getRequest('getuseraccountgroup')
  return containsList(reply) ? parseListReply<object>(reply).rows.map(parseAccountGroup) : reply
}

export const getAccounts = (group?: AccountGroup) => [group?.users ?? []].flat()
const toAccountGroupForm = ({ users, active }: AccountGroup) => ({ users, active: Number(isFlagSet(active)) })

/** Manages groups of accounts. The accounts of a group belong to one person, who can switch between them. */
export class SwitchMappingUserController extends AdminScreen {
  readonly groups = this.addController(new LoadedList<AccountGroup>(getGroups))

  override start(): void {
    this.groups.table.sort = { key: 'id', descending: true }
    void this.groups.load()
  }

  async editSwitcherUser(group?: AccountGroup): Promise<void> {
    await openPrompt({
      heading: LANG.LINKED_ACCOUNTS,
      fields: {
        userList: {
          type: 'lines',
          label: LANG.USERS,
          hint: LANG.ACCOUNTS_OF_ONE_PERSON,
          initialValue: getAccounts(group).join(','),
          required: true,
        },
        active: { type: 'checkbox', label: LANG.ACTIVE, initialValue: !group || isFlagSet(group.active) },
      },
      okLabel: LANG.SAVE,
      onSave: ({ userList, active }) => this.onFormSubmit(userList, active, group),
    })
  }

  private async onFormSubmit(enteredText: string, active: boolean, group?: AccountGroup): Promise<boolean> {
    const enteredUsers = enteredText === group?.users ? enteredText : enteredText.trim().split(/\s*[,\n]\s*/)
    const userList = enteredText.includes('\n') ? [enteredUsers].flat().join(',') : enteredText
    const form = { users: enteredUsers, active: Number(active) }
    const save = async () => {
      if (!group) return DataService.postRequest('adduseraccountgroup', { userList, ...form })
      const latestGroup = await this.groups.loadCurrentVersion(group)
      const changedGroup = {
        ...latestGroup,
        ...mergeChanges<object>(toAccountGroupForm(latestGroup), toAccountGroupForm(group), form),
      }
      const changedUserList = changedGroup.users === enteredUsers ? userList : getAccounts(changedGroup).join(',')
      return DataService.putRequest('updateuseraccountgroup', { ...changedGroup, userList: changedUserList })
    }
    if (!(await this.sendWrite(`save ${group?.id}`, save))) return false
    void this.groups.reload()
    return true
  }
}
