import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { withQuery } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { openNewTab } from '../api/windowRequests'
import type { Period } from '../records/node'

export const PERIOD_FIELDS = {
  from: { type: 'date', label: LANG.FROM, required: true },
  to: { type: 'date', label: LANG.TO, required: true },
} as const

export const getCurrentMonth = (): Period => ({ from: getYMD(new Date().setDate(1)), to: today() })

/** Downloads the daily site report (DSR). `id` is the id of the template from which the service creates the report. */
export const downloadDsr = ({ from, to, id }: Period & { id?: number }) =>
  openNewTab(withQuery(`${settings.SERVER_URL}getdsr`, { from, to, id }))
