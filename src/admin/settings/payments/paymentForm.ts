import { decoded } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { withEmptied } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import { asNumber } from '@/common/ui/inputs/fields'
import { isOn, mapOf, withTicksAs, type Entries } from '../entries'

type Id = number | string

export const parkingModes = ['CHEQUE', 'NEFT', 'RTGS', 'IMPS', 'UPI']

const FLAGS = ['generate_payment_receipt', 'email_payment_receipt', 'check_duplicate_cheque', 'reference_date_number']

export type PaymentForm = ReturnType<typeof paymentForm>

export function paymentForm(stored: Entries) {
  const accountsByPlan = mapOf<Id | undefined>(stored.default_account)
  const modes = decoded(stored.parking_modes)
  return {
    parking_modes: Object.values<string>({ ...modes }),
    accept_pmt_last_no_days: asNumber(stored.accept_pmt_last_no_days),
    default_charge: (stored.default_charge ?? undefined) as Id | undefined,
    /** Both ways of naming the account are held, so that trying the other one loses nothing. */
    account: {
      byPlan: Boolean(accountsByPlan),
      single: (accountsByPlan ? undefined : (stored.default_account ?? undefined)) as Id | undefined,
      ofPlans: { ...accountsByPlan },
    },
    generate_payment_receipt: isOn(stored.generate_payment_receipt),
    email_payment_receipt: isOn(stored.email_payment_receipt),
    check_duplicate_cheque: isOn(stored.check_duplicate_cheque),
    reference_date_number: isOn(stored.reference_date_number),
    bounce_debit_settings: { ...mapOf<number | string>(stored.bounce_debit_settings) },
    meter_recharge_option: { ...mapOf<number | string>(stored.meter_recharge_option) },
  }
}

/** As long as the chosen way names no account, what the other one has stored stays. */
function defaultAccount({ byPlan, ofPlans, single }: PaymentForm['account'], stored: unknown) {
  if (!byPlan) return single ?? mapOf(stored)
  return !single || Object.values(ofPlans).some(Boolean) ? ofPlans : single
}

export function paymentBody(stored: Entries, { account, ...edits }: Partial<PaymentForm>): Entries {
  const flags = FLAGS.filter((flag) => stored[flag] != null).map((flag) => [flag, String(stored[flag])])
  return withEmptied({
    parking_modes: [],
    bounce_debit_settings: {},
    meter_recharge_option: {},
    meter_recharge: {},
    ...stored,
    ...Object.fromEntries(flags),
    ...withTicksAs('1', '0', edits),
    ...(account && { default_account: defaultAccount(account, stored.default_account) }),
  })
}

export const isBounceCharge = (typed: unknown) => /^\d+$/.test(String(typed)) && Number(typed) > 0

export const newReasonChecks = ({ name, charge }: { name: string; charge: string }): Check[] => [
  [!/^[a-z,-][a-z, -]*$/i.test(name), LANG.PLEASE_ENTER_VALID_CHARGE_NAME_2, 'new reason'],
  [!isBounceCharge(charge), LANG.PLEASE_ENTER_VALID_CHARGE_AMOUNT_2, 'new charge'],
]
