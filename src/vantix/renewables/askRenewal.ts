import { LANG } from '@/common/language/texts'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Period } from '../records/node'

interface Renewal {
  name: string
  lead: string
  /** What the period's end is called. */
  until: string
  preset?: Period
  notes: string[]
  /** The dialog stays open, with its dates, until this answers true. */
  renew: (period: Period) => Promise<boolean>
}

export async function askRenewal({ name, lead, until, preset, notes, renew }: Renewal): Promise<void> {
  const date = { type: 'date', required: LANG.PROVIDE_BOTH_DATES } as const
  await askQuestion({
    heading: `${LANG.RENEW} [${name}]`,
    lines: [lead],
    fields: {
      from: { ...date, label: LANG.FROM, initialValue: preset?.from },
      to: { ...date, label: until, initialValue: preset?.to },
    },
    note: notes.map((note) => `${note}.`).join(' '),
    okLabel: LANG.RENEW,
    cancelLabel: LANG.CLOSE,
    onSave: ({ from, to }) =>
      validateForm([[!from || !to, LANG.PROVIDE_BOTH_DATES, from ? 'to' : 'from']]) && renew({ from, to }),
  })
}
