import { accounts, type AccountCategory, type AccountGroup } from '@/admin/books/account'
import { parseListOrSingle } from '@/common/format/decoded'
import { findCurrentVersion } from '@/common/http/current'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/laidOver'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { accountChoices, getGroupByCatg, groups, readGroup, reloadChart } from '../chart'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'
import { groupBody, groupFields, nameChecks, type GroupForm } from './forms'

const getGroup = (id: number) => LedgerService.get<object[]>('getaccountgroups', { id })

const associatedIds = (group: object = {}) => parseListOrSingle(readGroup(group).associated_accounts).map(Number)

export class GroupsController extends Section {
  category?: AccountCategory
  readonly table = new Table(() => (this.category ? getGroupByCatg(this.category) : groups.rows), { count: 20 })

  /** The dialog of a new group, or of this one. */
  async addGroups(group?: AccountGroup): Promise<void> {
    await askQuestion({
      heading: group ? `${LANG.EDIT}: ${group.name}` : LANG.ADD_GROUP,
      fields: groupFields(group ?? { category: this.category }),
      okLabel: LANG.SAVE,
      onSave: (form) => this.save(form, group),
    })
  }

  async deleteGroup({ id, name }: AccountGroup): Promise<void> {
    if (!(await this.ledger.confirmDeletion(name))) return
    if (await this.sendWrite(`delete ${id}`, () => LedgerService.remove('deletegroup', { id }), SAVED))
      await groups.reload()
  }

  /** Asks which accounts are associated with the group now, and offers to change that. */
  async checkAccountsForGroup(group: AccountGroup): Promise<void> {
    const reply = await this.acceptedReply('group', getGroup(group.id), {
      isAccepted: containsList,
      failureTone: 'warning',
    })
    if (!reply) return
    const opened = associatedIds(parseListReply<object>(reply).rows[0])
    const value = opened.filter((id) => accounts.findById(id))
    await askQuestion({
      heading: `${LANG.ASSIGN_ACCOUNTS_TO_GROUP}: ${group.name}`,
      fields: {
        ids: {
          type: 'many',
          label: LANG.ASSOCIATED_ACCOUNTS,
          choices: accountChoices(accounts.rows),
          initialValue: value,
        },
      },
      okLabel: LANG.SAVE,
      onSave: ({ ids }) => this.updateGroup(group, opened, ids.map(Number)),
    })
  }

  private updateGroup(group: AccountGroup, before: number[], ids: number[]): Promise<boolean> {
    const changed = async () => {
      const now = await findCurrentVersion<object>(group, getGroup(group.id))
      const associated = mergeChanges(associatedIds(now), before, ids).sort((one, other) => one - other)
      return { ...now, associated_accounts: associated }
    }
    return this.post('updategroup', changed, group.id)
  }

  private async save(form: GroupForm, group?: AccountGroup): Promise<boolean> {
    if (!validateForm(nameChecks(form.name, form.gl_code, 'gl_code'))) return false
    if (!group) return this.post('addgroup', async () => form)
    const changed = async () =>
      mergeChanges<object>(await groups.loadCurrentVersion(group), createForm(groupFields(group)), form)
    return this.post('editgroup', changed, group.id)
  }

  private async post(path: string, group: () => Promise<object>, id?: number): Promise<boolean> {
    const request = async () => LedgerService.post(path, groupBody(await group()))
    if (!(await this.sendWrite(`save ${id}`, request, SAVED))) return false
    void reloadChart()
    return true
  }
}
