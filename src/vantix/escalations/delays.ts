import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'

const createHourDelay = (count: number) => ({ minutes: count * 60, label: insertValues(LANG.DELAY_HOURS, { count }) })
const createDayDelay = (count: number) => ({ minutes: count * 1440, label: insertValues(LANG.DELAY_DAYS, { count }) })

export const acceptedDelays = [
  { minutes: 30, label: `30 ${LANG.MINUTES_SHORT}` },
  { minutes: 60, label: LANG.DELAY_HOUR },
  ...[2, 3, 4, 6, 12].map(createHourDelay),
  ...[1, 2, 5].map(createDayDelay),
]

export const getSelectedDelay = (delay: unknown) => acceptedDelays.find(({ minutes }) => minutes === Number(delay))
