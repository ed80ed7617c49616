import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { undefinedToNull } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { isSettingOn, parseSettingsObject, replaceBooleans, type SettingValues } from '../settingsEntries'

type Id = number | string

export const parkingModes = ['CHEQUE', 'NEFT', 'RTGS', 'IMPS', 'UPI']

const FLAG_KEYS = [
  'generate_payment_receipt',
  'email_payment_receipt',
  'check_duplicate_cheque',
  'reference_date_number',
]

export type PaymentForm = ReturnType<typeof toPaymentForm>

export function toPaymentForm(stored: SettingValues) {
  const accountsByPlan = parseSettingsObject<Id | undefined>(stored.default_account)
  const parkedModes = parseJsonObject(stored.parking_modes)
  return {
    parking_modes: Object.values<string>({ ...parkedModes }),
    accept_pmt_last_no_days: parseNumber(stored.accept_pmt_last_no_days),
    default_charge: (stored.default_charge ?? undefined) as Id | undefined,
    /** The common account and the plans' accounts are separate, so that switching `isPerPlan` loses no choice. */
    account: {
      isPerPlan: Boolean(accountsByPlan),
      commonAccount: (accountsByPlan ? undefined : (stored.default_account ?? undefined)) as Id | undefined,
      planAccounts: { ...accountsByPlan },
    },
    generate_payment_receipt: isSettingOn(stored.generate_payment_receipt),
    email_payment_receipt: isSettingOn(stored.email_payment_receipt),
    check_duplicate_cheque: isSettingOn(stored.check_duplicate_cheque),
    reference_date_number: isSettingOn(stored.reference_date_number),
    bounce_debit_settings: { ...parseSettingsObject<number | string>(stored.bounce_debit_settings) },
    meter_recharge_option: { ...parseSettingsObject<number | string>(stored.meter_recharge_option) },
  }
}

/** If the person changes `isPerPlan` but then chooses no account, the previous choice is kept. */
function chooseDefaultAccount({ isPerPlan, planAccounts, commonAccount }: PaymentForm['account'], stored: unknown) {
  if (!isPerPlan) return commonAccount ?? parseSettingsObject(stored)
  return !commonAccount || Object.values(planAccounts).some(Boolean) ? planAccounts : commonAccount
}

export function createPaymentSettingsBody(
  stored: SettingValues,
  { account, ...edits }: Partial<PaymentForm>,
): SettingValues {
  const flags = FLAG_KEYS.filter((flag) => stored[flag] != null).map((flag) => [flag, String(stored[flag])])
  return undefinedToNull({
    parking_modes: [],
    bounce_debit_settings: {},
    meter_recharge_option: {},
    meter_recharge: {},
    ...stored,
    ...Object.fromEntries(flags),
    ...replaceBooleans('1', '0', edits),
    ...(account && { default_account: chooseDefaultAccount(account, stored.default_account) }),
  })
}

export const isValidCharge = (charge: unknown) => /^\d+$/.test(String(charge)) && Number(charge) > 0

export const createReasonChecks = ({ name, charge }: { name: string; charge: string }): Check[] => [
  [!/^[a-z,-][a-z, -]*$/i.test(name), LANG.PLEASE_ENTER_VALID_CHARGE_NAME_2, 'new reason'],
  [!isValidCharge(charge), LANG.PLEASE_ENTER_VALID_CHARGE_AMOUNT_2, 'new charge'],
]
