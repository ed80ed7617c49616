import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Period } from '../records/node'

interface Renewal {
  name: string
  introduction: string
  /** The label of the end date. */
  endLabel: string
  initialPeriod?: Period
  notes: string[]
  /** The dialog stays open until this returns true. */
  onRenew: (period: Period) => Promise<boolean>
}

export async function openRenewalDialog({
  name,
  introduction,
  endLabel,
  initialPeriod,
  notes,
  onRenew,
}: Renewal): Promise<void> {
  const date = { type: 'date', required: LANG.PROVIDE_BOTH_DATES } as const
  await openPrompt({
    heading: `${LANG.RENEW} [${name}]`,
    lines: [introduction],
    fields: {
      from: { ...date, label: LANG.FROM, initialValue: initialPeriod?.from },
      to: { ...date, label: endLabel, initialValue: initialPeriod?.to },
    },
    note: notes.map((note) => `${note}.`).join(' '),
    okLabel: LANG.RENEW,
    cancelLabel: LANG.CLOSE,
    onSave: ({ from, to }) =>
      validateForm([[!from || !to, LANG.PROVIDE_BOTH_DATES, from ? 'to' : 'from']]) && onRenew({ from, to }),
  })
}
