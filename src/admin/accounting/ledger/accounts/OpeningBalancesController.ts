import { accounts, type Account } from '@/admin/books/account'
import type { Amount } from '@/common/format/money'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { Section } from '../Section'
import { createOpeningBalanceChecks, createOpeningBalanceFields, type OpeningBalanceForm } from './forms'

export interface OpeningBalance {
  /** The account's id. */
  id: number
  date_time: string
  amount: Amount
  type: string
}

export class OpeningBalancesController extends Section {
  readonly openBalance = this.addController(
    new LoadedList<OpeningBalance>(() => LedgerService.get('getopeningbalance?get_all=')),
  )

  override start(): void {
    void this.openBalance.load()
  }

  override refresh(): void {
    void this.openBalance.reload()
  }

  async addOpeningBalance(): Promise<void> {
    await openPrompt({
      heading: LANG.ADD_OPENING_BALANCE,
      fields: createOpeningBalanceFields(),
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveBalance(form, () => LedgerService.post('addopeningamount', form)),
    })
  }

  async updateOpeningBalance(account: Account | undefined): Promise<void> {
    if (!account?.data?.OPENING) return popupMsg({ warning: LANG.FIRST_ADD_OPENING_BALANCE_FOR_THIS_ACCOUNT })
    const fields = createOpeningBalanceFields(account)
    const mergeAndSaveBalance = async (form: OpeningBalanceForm) => {
      const currentAccount = await accounts.loadCurrentVersion(account)
      const mergedBalance = mergeChanges(
        createForm(createOpeningBalanceFields(currentAccount)),
        createForm(fields),
        form,
      )
      return LedgerService.post('editopeningamount', { ...currentAccount.data?.OPENING, ...mergedBalance })
    }
    await openPrompt({
      heading: LANG.UPDATE_OPENING_BALANCE,
      fields,
      okLabel: LANG.SAVE,
      onSave: (form) => this.saveBalance(form, () => mergeAndSaveBalance(form)),
    })
  }

  private async saveBalance(form: OpeningBalanceForm, request: () => Promise<ApiReply>): Promise<boolean> {
    if (!validateForm(createOpeningBalanceChecks(form))) return false
    if (!(await this.sendWrite(`save ${form.id}`, request, WRITE_OPTIONS))) return false
    void accounts.reload()
    this.refresh()
    return true
  }
}
