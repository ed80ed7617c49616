import { accounts, type AccountCategory, type AccountGroup } from '@/admin/books/account'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { popupMsg } from '@/common/ui/messages'
import { accountChoices, getGroupByCatg, groups, readGroup, reloadChart } from '../chart'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'
import { groupBody, groupFields, nameChecks, type GroupForm } from './forms'

export class GroupsController extends Section {
  category?: AccountCategory
  readonly table = new Table(() => (this.category ? getGroupByCatg(this.category) : groups.rows), { count: 20 })

  /** The dialog of a new group, or of this one. */
  async addGroups(group?: AccountGroup): Promise<void> {
    await ask({
      heading: group ? `${LANG.EDIT}: ${group.name}` : LANG.ADD_GROUP,
      fields: groupFields(group ?? { category: this.category }),
      ok: LANG.SAVE,
      save: (form) => this.save(form, group),
    })
  }

  async deleteGroup({ id, name }: AccountGroup): Promise<void> {
    if (!(await this.ledger.confirmDeletion(name))) return
    if (await this.send(`delete ${id}`, () => LedgerService.remove('deletegroup', { id }), SAVED))
      await groups.changed()
  }

  /** Asks which accounts are associated with the group now, and offers to change that. */
  async checkAccountsForGroup({ id, name }: AccountGroup): Promise<void> {
    const report = { accepted: isList, kind: 'warning' } as const
    const reply = await this.read('group', LedgerService.get('getaccountgroups', { id }), report)
    if (!reply) return
    const { associated_accounts } = readGroup(rowsOf<object>(reply).rows[0] ?? {})
    const ticked = [associated_accounts ?? []].flat().flatMap((one) => accounts.find(one)?.id ?? [])
    await ask({
      heading: `${LANG.ASSIGN_ACCOUNTS_TO_GROUP}: ${name}`,
      fields: {
        ids: { type: 'many', label: LANG.ASSOCIATED_ACCOUNTS, choices: accountChoices(accounts.rows), value: ticked },
      },
      ok: LANG.SAVE,
      save: ({ ids }) => this.updateGroup(id, ids.map(Number)),
    })
  }

  private async updateGroup(id: number, accountIds: number[]): Promise<boolean> {
    const group = groups.find(id)
    if (!group) {
      popupMsg({ warning: LANG.GROUP_NOT_SELECTED })
      return false
    }
    return this.post('updategroup', { ...group, associated_accounts: accountIds.sort((one, other) => one - other) })
  }

  private async save(form: GroupForm, group?: AccountGroup): Promise<boolean> {
    if (!passes(nameChecks(form.name, group?.name, form.gl_code, 'gl_code'))) return false
    return this.post(group ? 'editgroup' : 'addgroup', { ...group, ...form })
  }

  private async post(path: string, group: Partial<AccountGroup>): Promise<boolean> {
    if (!(await this.send('save', () => LedgerService.post(path, groupBody(group)), SAVED))) return false
    void reloadChart()
    return true
  }
}
