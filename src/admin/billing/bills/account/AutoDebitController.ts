/*
 * Asks for a billing month in a dialog, checks with the service whether that month was already
 * debited, and sends the debit after that check. The dialog hands the chosen month to
 * `billAutoDebit`, which posts the same body to two paths, first the check and then the debit. The
 * boolean result goes back to the dialog through `onSave`.
 */
import { getYM } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { AdminBillController } from '../AdminBillController'

/** Starts the automatic debit: the residents' accounts are debited with the bills of a month. */
export class AutoDebitController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async openAutoDebitDialog(): Promise<void> {
    const { searchedMonth, latestMonth } = this.screen.billList
    await openPrompt({
      heading: LANG.TRIGGER_AUTO_BILL_DEBIT,
      fields: {
        month: { type: 'month', label: LANG.BILL_MONTH, initialValue: searchedMonth ?? latestMonth, required: true },
      },
      okLabel: LANG.AUTO_DEBIT,
      onSave: ({ month }) => this.billAutoDebit(getYM(month, '')),
    })
  }

  /** No month may be debited twice. If `checkAutoDebitAction` succeeds, the month was already debited. */
  private async billAutoDebit(billing_month: string): Promise<boolean> {
    const postToSociety = (path: string) =>
      DataService.postRequest(encodedPath`${path}/${getSignedInUser().societyId}`, { billing_month })
    // Success has the reverse meaning here: a successful reply makes the condition true, and a
    // true condition is what `validateForm` reports as an error, here at the field `month`.
    const checkMonthNotDebited = async () =>
      validateForm([
        [isSuccess(await postToSociety('checkAutoDebitAction')), LANG.AUTO_DEBIT_IS_ALREADY_TRIGGRED, 'month'],
      ])
    return Boolean(
      await this.sendWrite('debit', () => postToSociety('autoDebitAction'), { beforeRequest: checkMonthNotDebited }),
    )
  }
}
