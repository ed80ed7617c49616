import { parseJsonObject } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { isSettingOn, parseMap, withTicksAs, type Entries } from '../entries'

type Id = number | string

export const parkingModes = ['CHEQUE', 'NEFT', 'RTGS', 'IMPS', 'UPI']

const FLAGS = ['generate_payment_receipt', 'email_payment_receipt', 'check_duplicate_cheque', 'reference_date_number']

export type PaymentForm = ReturnType<typeof paymentForm>

export function paymentForm(stored: Entries) {
  const accountsByPlan = parseMap<Id | undefined>(stored.default_account)
  const modes = parseJsonObject(stored.parking_modes)
  return {
    parking_modes: Object.values<string>({ ...modes }),
    accept_pmt_last_no_days: parseNumber(stored.accept_pmt_last_no_days),
    default_charge: (stored.default_charge ?? undefined) as Id | undefined,
    /** Both ways of naming the account are held, so that trying the other one loses nothing. */
    account: {
      byPlan: Boolean(accountsByPlan),
      single: (accountsByPlan ? undefined : (stored.default_account ?? undefined)) as Id | undefined,
      ofPlans: { ...accountsByPlan },
    },
    generate_payment_receipt: isSettingOn(stored.generate_payment_receipt),
    email_payment_receipt: isSettingOn(stored.email_payment_receipt),
    check_duplicate_cheque: isSettingOn(stored.check_duplicate_cheque),
    reference_date_number: isSettingOn(stored.reference_date_number),
    bounce_debit_settings: { ...parseMap<number | string>(stored.bounce_debit_settings) },
    meter_recharge_option: { ...parseMap<number | string>(stored.meter_recharge_option) },
  }
}

/** As long as the chosen way names no account, what the other one has stored stays. */
function defaultAccount({ byPlan, ofPlans, single }: PaymentForm['account'], stored: unknown) {
  if (!byPlan) return single ?? parseMap(stored)
  return !single || Object.values(ofPlans).some(Boolean) ? ofPlans : single
}

export function paymentBody(stored: Entries, { account, ...edits }: Partial<PaymentForm>): Entries {
  const flags = FLAGS.filter((flag) => stored[flag] != null).map((flag) => [flag, String(stored[flag])])
  return undefinedToNull({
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
