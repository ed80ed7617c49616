// Online payment. The payment service's own page handles it, and doesn't report the result to this app.
import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { waitForPhoneBridge } from '@/common/phone/device'
import { settings } from '@/common/settings'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { openPopupWindow } from '@/common/ui/windows'
import type { OutstandingRow } from '../books/Outstanding'

export interface PayPageOptions {
  /** The window's place and size, as in "top=200,left=200,width=600,height=600". */
  windowFeatures?: string
  /** Runs when the phone app's browser is closed. */
  onClosed?: () => unknown
  /** Runs when the page has opened in a browser window. The app doesn't detect when that window is closed. */
  onOpened?: () => unknown
}

const WINDOW_FEATURES = 'toolbar=no,scrollbars=no,resizable=no,titlebar=no,menubar=no'

const IN_APP_BROWSER_OPTIONS =
  'location=no,hideurlbar=yes,hardwareback=no,footer=yes,closebuttoncolor=#FF4040,hidenavigationbuttons=yes'

/** Payment gateways accept only whole rupees. */
const roundUpToRupees = (value: Amount) => Math.ceil(roundAmount(value))

/** Asks for the amount to pay, and opens the payment page. If the amount is left empty, the whole balance is paid. */
export async function payConfirmation(
  { plan, record }: Pick<OutstandingRow, 'plan' | 'record'>,
  unit: string,
  options?: PayPageOptions,
): Promise<void> {
  const proposedAmount =
    parseAmount(record?.amount) > 0 ? roundUpToRupees(record?.amount) : Math.max(0, parseAmount(record?.balance))
  await openPrompt({
    heading: plan?.name ? LANG.PAYMENT_AGAINST + plan.name : LANG.PROCCED_FOR_PAYMENT,
    fields: { amount: { type: 'amount', label: LANG.AMOUNT, initialValue: proposedAmount } },
    onSave(answers) {
      const amount = roundUpToRupees(answers.amount || record?.balance)
      if (!validateForm([[amount <= 0, LANG.PLEASE_ENTER_AMOUNT_GREATER_THAN_0, 'amount']])) return false
      paynow(amount, plan?.id, unit, options).catch(reportError)
      return true
    },
  })
}

export async function paynow(
  amount: number,
  plan: number | undefined,
  unit: string,
  options: PayPageOptions = {},
): Promise<void> {
  const address = withQuery(settings.PMT_SERVER_URL + DataService.societyPath('requestpayment'), {
    flat_no: unit,
    amount,
    remarks: `${unit} paying for amount Rs. ${amount}`,
    ...getPageSessionQuery(),
    bill_type: plan,
  })
  const { windowFeatures = 'top=5,left=200,width=1000,height=600', onClosed, onOpened } = options
  const browser = (await waitForPhoneBridge())?.browser
  if (browser) {
    await browser.open(address, '_blank', IN_APP_BROWSER_OPTIONS)
    return void onClosed?.()
  }
  openPopupWindow(address, `${WINDOW_FEATURES},${windowFeatures}`)
  onOpened?.()
}
