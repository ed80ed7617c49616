import { getYM } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { AdminBillController } from '../AdminBillController'

/** Has a month's bills debited from the residents' accounts. */
export class AutoDebitController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async askForMonth(): Promise<void> {
    const { searchedMonth, latestMonth } = this.screen.list
    await askQuestion({
      heading: LANG.TRIGGER_AUTO_BILL_DEBIT,
      fields: {
        month: { type: 'month', label: LANG.BILL_MONTH, initialValue: searchedMonth ?? latestMonth, required: true },
      },
      okLabel: LANG.AUTO_DEBIT,
      onSave: ({ month }) => this.billAutoDebit(getYM(month, '')),
    })
  }

  /** No month is debited twice, so nothing is triggered until the service has said how the month stands. */
  private async billAutoDebit(billing_month: string): Promise<boolean> {
    const post = (path: string) =>
      DataService.postRequest(encodedPath`${path}/${getSignedInUser().societyId}`, { billing_month })
    const first = async () =>
      validateForm([[isSuccess(await post('checkAutoDebitAction')), LANG.AUTO_DEBIT_IS_ALREADY_TRIGGRED, 'month']])
    return Boolean(await this.sendWrite('debit', () => post('autoDebitAction'), { beforeRequest: first }))
  }
}
