import { accounts, type AccountCategory, type AccountGroup } from '@/admin/books/account'
import { parseListOrSingleValue } from '@/common/format/parseJson'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import {
  toAccountChoicesWithGroup,
  getGroupByCatg,
  groups,
  parseGroup,
  reloadChartOfAccounts,
} from '../chartOfAccounts'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { Section } from '../Section'
import { createGroupBody, createGroupFields, createNameAndCodeChecks, type GroupForm } from './forms'

const loadGroup = (id: number) => LedgerService.get<object[]>('getaccountgroups', { id })

const getAssociatedAccountIds = (group: object = {}) =>
  parseListOrSingleValue(parseGroup(group).associated_accounts).map(Number)

export class GroupsController extends Section {
  category?: AccountCategory
  readonly table = new Table(() => (this.category ? getGroupByCatg(this.category) : groups.rows), { pageSize: 20 })

  /** Adds a group, or edits the given one. */
  async addGroups(group?: AccountGroup): Promise<void> {
    await openPrompt({
      heading: group ? `${LANG.EDIT}: ${group.name}` : LANG.ADD_GROUP,
      fields: createGroupFields(group ?? { category: this.category }),
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveGroup(form, group),
    })
  }

  async deleteGroup({ id, name }: AccountGroup): Promise<void> {
    if (!(await this.ledger.confirmDeletion(name))) return
    if (await this.sendWrite(`delete ${id}`, () => LedgerService.remove('deletegroup', { id }), WRITE_OPTIONS))
      await groups.reload()
  }

  /** Lets the person choose which accounts belong to the group. */
  async checkAccountsForGroup(group: AccountGroup): Promise<void> {
    const reply = await this.getAcceptedReply('group', loadGroup(group.id), {
      isAccepted: containsList,
      failureTone: 'warning',
    })
    if (!reply) return
    const initialIds = getAssociatedAccountIds(parseListReply<object>(reply).rows[0])
    const knownIds = initialIds.filter((id) => accounts.findById(id))
    await openPrompt({
      heading: `${LANG.ASSIGN_ACCOUNTS_TO_GROUP}: ${group.name}`,
      fields: {
        ids: {
          type: 'many',
          label: LANG.ASSOCIATED_ACCOUNTS,
          choices: toAccountChoicesWithGroup(accounts.rows),
          initialValue: knownIds,
        },
      },
      okLabel: LANG.SAVE,
      onSave: ({ ids }) => this.updateGroup(group, initialIds, ids.map(Number)),
    })
  }

  private updateGroup(group: AccountGroup, initialIds: number[], ids: number[]): Promise<boolean> {
    const mergeIdsIntoCurrentGroup = async () => {
      const currentGroup = await findCurrentVersion<object>(group, loadGroup(group.id))
      const associatedIds = mergeChanges(getAssociatedAccountIds(currentGroup), initialIds, ids).sort(
        (one, other) => one - other,
      )
      return { ...currentGroup, associated_accounts: associatedIds }
    }
    return this.sendGroupAndReloadChart('updategroup', mergeIdsIntoCurrentGroup, group.id)
  }

  private async saveGroup(form: GroupForm, group?: AccountGroup): Promise<boolean> {
    if (!validateForm(createNameAndCodeChecks(form.name, form.gl_code, 'gl_code'))) return false
    if (!group) return this.sendGroupAndReloadChart('addgroup', async () => form)
    const mergeFormIntoCurrentGroup = async () =>
      mergeChanges<object>(await groups.loadCurrentVersion(group), createForm(createGroupFields(group)), form)
    return this.sendGroupAndReloadChart('editgroup', mergeFormIntoCurrentGroup, group.id)
  }

  private async sendGroupAndReloadChart(
    path: string,
    prepareGroup: () => Promise<object>,
    id?: number,
  ): Promise<boolean> {
    const request = async () => LedgerService.post(path, createGroupBody(await prepareGroup()))
    if (!(await this.sendWrite(`save ${id}`, request, WRITE_OPTIONS))) return false
    void reloadChartOfAccounts()
    return true
  }
}
