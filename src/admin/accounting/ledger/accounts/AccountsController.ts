import { accounts, accountsIn, type Account, type AccountCategory } from '@/admin/books/account'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { reloadChart } from '../chart'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'
import { accountFields, heldAccount, nameChecks, type AccountForm } from './forms'
import { OpeningBalancesController } from './OpeningBalancesController'

export class AccountsController extends Section {
  category?: AccountCategory
  readonly table = new Table(() => (this.category ? accountsIn(this.category) : accounts.rows), { count: 20 })
  readonly openings = this.has(new OpeningBalancesController(this.ledger))

  /** The dialog of a new account, or of this one. */
  async addAccounts(account?: Account): Promise<void> {
    await ask({
      heading: account ? `${LANG.EDIT}: ${account.name}` : LANG.ADD_ACCOUNT,
      fields: accountFields(account ?? { category: this.category }),
      ok: LANG.SAVE,
      save: (form) => this.save(form, account),
    })
  }

  async activatedeactivateAccount(account: Account, status: 0 | 1): Promise<void> {
    await this.change(`status ${account.id}`, () =>
      LedgerService.post('editaccount', { ...heldAccount(account), status }),
    )
  }

  async deleteAccount({ id, name }: Account): Promise<void> {
    if (!(await this.ledger.confirmDeletion(name))) return
    await this.change(`delete ${id}`, () => LedgerService.remove('deleteaccount', { id }))
  }

  private async save(form: AccountForm, account?: Account): Promise<boolean> {
    if (!passes(nameChecks(form.name, account?.name, form.code, 'code'))) return false
    const body = { status: 1, ...(account && heldAccount(account)), ...form }
    return this.change('save', () => LedgerService.post(account ? 'editaccount' : 'addaccount', body))
  }

  private async change(name: string, request: () => Promise<ApiReply>): Promise<boolean> {
    if (!(await this.send(name, request, SAVED))) return false
    void reloadChart()
    return true
  }
}
