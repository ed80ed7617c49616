// Paying online. The payment service's own page runs the gateway, and tells the app nothing.
import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getOwnSessionQuery } from '@/common/http/sessionQuery'
import { reportError } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { waitForDevice } from '@/common/phone/device'
import { settings } from '@/common/settings'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { openPopupWindow } from '@/common/ui/windows'
import type { OutstandingRow } from '../books/Outstanding'

export interface PayPage {
  /** The window's place and size, as in "top=200,left=200,width=600,height=600". */
  place?: string
  /** Runs when the phone app's browser is closed. */
  closed?: () => unknown
  /** Runs when the page has opened in a window instead, of which nothing more is heard. */
  opened?: () => unknown
}

const BARE_WINDOW = 'toolbar=no,scrollbars=no,resizable=no,titlebar=no,menubar=no'

const IN_APP =
  'location=no,hideurlbar=yes,hardwareback=no,footer=yes,closebuttoncolor=#FF4040,hidenavigationbuttons=yes'

/** Gateways take whole rupees. */
const roundedUp = (value: Amount) => Math.ceil(roundAmount(value))

/** Asks how much of a unit's dues to pay, and opens the page. An amount that is left empty is the whole balance. */
export async function payConfirmation(
  { plan, record }: Pick<OutstandingRow, 'plan' | 'record'>,
  unit: string,
  page?: PayPage,
): Promise<void> {
  const proposed =
    parseAmount(record?.amount) > 0 ? roundedUp(record?.amount) : Math.max(0, parseAmount(record?.balance))
  await askQuestion({
    heading: plan?.name ? LANG.PAYMENT_AGAINST + plan.name : LANG.PROCCED_FOR_PAYMENT,
    fields: { amount: { type: 'amount', label: LANG.AMOUNT, initialValue: proposed } },
    onSave(typed) {
      const whole = roundedUp(typed.amount || record?.balance)
      if (!validateForm([[whole <= 0, LANG.PLEASE_ENTER_AMOUNT_GREATER_THAN_0, 'amount']])) return false
      paynow(whole, plan?.id, unit, page).catch(reportError)
      return true
    },
  })
}

export async function paynow(whole: number, plan: number | undefined, unit: string, page: PayPage = {}): Promise<void> {
  const address = withQuery(settings.PMT_SERVER_URL + DataService.societyPath('requestpayment'), {
    flat_no: unit,
    amount: whole,
    remarks: `${unit} paying for amount Rs. ${whole}`,
    ...getOwnSessionQuery(),
    bill_type: plan,
  })
  const { place = 'top=5,left=200,width=1000,height=600', closed, opened } = page
  const browser = (await waitForDevice())?.browser
  if (browser) {
    await browser.open(address, '_blank', IN_APP)
    return void closed?.()
  }
  openPopupWindow(address, `${BARE_WINDOW},${place}`)
  opened?.()
}
