import { openWithSession } from '@/common/http/openWithSession'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { globalCons } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'

const DEFAULT_OPTIONS = { days: 90, interval: 30, amount: 0.01 }
const REPORT_VERSIONS = [1, 2].map((value) => ({ value, label: String(value) }))

/** Asks for options, and opens the report on overdue amounts in a new window. The service creates this web page. */
export async function openAgeingReport(): Promise<void> {
  const billTypes = globalCons.billTypeById
  const choices = Object.entries(billTypes ?? {}).map(([value, label]) => ({ value, label }))
  await openPrompt({
    heading: LANG.SELECT_INPUT_FOR_AGEING_REPORT,
    fields: {
      bill_type: { type: 'choice', label: LANG.BILL_TYPE, choices, disabled: !billTypes },
      to: { type: 'date', label: LANG.TO_DATE, disabled: !billTypes },
      version: { type: 'choice', label: LANG.REPORT_VERSION, initialValue: 1, choices: REPORT_VERSIONS },
      days: { type: 'number', label: LANG.DAYS, initialValue: DEFAULT_OPTIONS.days },
      interval: { type: 'number', label: LANG.INTERVAL, initialValue: DEFAULT_OPTIONS.interval },
      amount: { type: 'amount', label: LANG.AMOUNT, initialValue: DEFAULT_OPTIONS.amount },
    },
    onSave({ bill_type, to, version, days, interval, amount }) {
      if (!validateForm([[billTypes && !bill_type, LANG.BILL_TYPE_NEEDED, 'bill_type']])) return false
      openWithSession(`${settings.SERVER_URL}${version === 2 ? 'v2/' : ''}getAging`, {
        ...(billTypes && { bill_type, to: to || undefined }),
        days: days || DEFAULT_OPTIONS.days,
        interval: interval || DEFAULT_OPTIONS.interval,
        amount: amount || DEFAULT_OPTIONS.amount,
      })
      return true
    },
  })
}
