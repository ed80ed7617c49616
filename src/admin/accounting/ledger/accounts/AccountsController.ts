import { accounts, getAccountsByCategory, type Account, type AccountCategory } from '@/admin/books/account'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { reloadChartOfAccounts } from '../chartOfAccounts'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { Section } from '../Section'
import { createAccountFields, createAccountBody, createNameAndCodeChecks, type AccountForm } from './forms'
import { OpeningBalancesController } from './OpeningBalancesController'

export class AccountsController extends Section {
  category?: AccountCategory
  readonly table = new Table(() => (this.category ? getAccountsByCategory(this.category) : accounts.rows), {
    pageSize: 20,
  })
  readonly openingBalances = this.addController(new OpeningBalancesController(this.ledger))

  /** Despite its name, this edits an account if one is given. Otherwise it adds a new one. */
  async addAccounts(account?: Account): Promise<void> {
    await openPrompt({
      heading: account ? `${LANG.EDIT}: ${account.name}` : LANG.ADD_ACCOUNT,
      fields: createAccountFields(account ?? { category: this.category }),
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveAccount(form, account),
    })
  }

  async activatedeactivateAccount(account: Account, status: 0 | 1): Promise<void> {
    await this.sendAndReloadAccounts(`status ${account.id}`, async () =>
      LedgerService.post('editaccount', { ...createAccountBody(await accounts.loadCurrentVersion(account)), status }),
    )
  }

  async deleteAccount({ id, name }: Account): Promise<void> {
    if (!(await this.ledger.confirmDeletion(name))) return
    await this.sendAndReloadAccounts(`delete ${id}`, () => LedgerService.remove('deleteaccount', { id }))
  }

  private async saveAccount(form: AccountForm, account?: Account): Promise<boolean> {
    if (!validateForm(createNameAndCodeChecks(form.name, form.code, 'code'))) return false
    return this.sendAndReloadAccounts(`save ${account?.id}`, async () => {
      if (!account) return LedgerService.post('addaccount', { status: 1, ...form })
      const currentAccount = createAccountBody(await accounts.loadCurrentVersion(account))
      return LedgerService.post(
        'editaccount',
        mergeChanges<object>(currentAccount, createForm(createAccountFields(account)), form),
      )
    })
  }

  private async sendAndReloadAccounts(requestName: string, request: () => Promise<ApiReply>): Promise<boolean> {
    if (!(await this.sendWrite(requestName, request, WRITE_OPTIONS))) return false
    void reloadChartOfAccounts()
    return true
  }
}
