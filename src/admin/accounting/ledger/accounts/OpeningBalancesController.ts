import { accounts, type Account } from '@/admin/books/account'
import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'
import { openingChecks, openingFields, type OpeningForm } from './forms'

export interface OpeningBalance {
  /** The account's. */
  id: number
  date_time: string
  amount: Amount
  type: string
}

/** The amounts with which accounts enter the books. */
export class OpeningBalancesController extends Section {
  readonly openBalance = this.has(new LoadedList<OpeningBalance>(() => LedgerService.get('getopeningbalance?get_all=')))

  override start(): void {
    void this.openBalance.load()
  }

  override refresh(): void {
    void this.openBalance.reload()
  }

  async addOpeningBalance(): Promise<void> {
    await ask({
      heading: LANG.ADD_OPENING_BALANCE,
      fields: openingFields(),
      ok: LANG.SAVE,
      save: (form) => this.save('addopeningamount', form),
    })
  }

  async updateOpeningBalance(account: Account | undefined): Promise<void> {
    const stored = account?.data?.OPENING
    if (!stored) return popupMsg({ warning: LANG.FIRST_ADD_OPENING_BALANCE_FOR_THIS_ACCOUNT })
    await ask({
      heading: LANG.UPDATE_OPENING_BALANCE,
      fields: openingFields(account),
      ok: LANG.SAVE,
      save: (form) => this.save('editopeningamount', { ...stored, ...form }),
    })
  }

  private async save(path: string, balance: OpeningForm): Promise<boolean> {
    if (!passes(openingChecks(balance))) return false
    if (!(await this.send('save', () => LedgerService.post(path, balance), SAVED))) return false
    void accounts.changed()
    this.refresh()
    return true
  }
}
