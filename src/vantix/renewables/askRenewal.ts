import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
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
  const date = { type: 'date', needed: LANG.PROVIDE_BOTH_DATES } as const
  await ask({
    heading: `${LANG.RENEW} [${name}]`,
    lines: [lead],
    fields: {
      from: { ...date, label: LANG.FROM, value: preset?.from },
      to: { ...date, label: until, value: preset?.to },
    },
    note: notes.map((note) => `${note}.`).join(' '),
    ok: LANG.RENEW,
    cancel: LANG.CLOSE,
    save: ({ from, to }) =>
      passes([[!from || !to, LANG.PROVIDE_BOTH_DATES, from ? 'to' : 'from']]) && renew({ from, to }),
  })
}
