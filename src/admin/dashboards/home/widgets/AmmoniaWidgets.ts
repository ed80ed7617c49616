import { VantixService } from '@/admin/services/VantixService'
import type { Amount } from '@/common/format/money'
import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { parseNumber } from '@/common/ui/inputs/fields'
import { calendar, series } from './charts'
import { Widgets } from './Widgets'

type Minute = Record<'key' | 'footfall' | 'ammonia', Amount>

const CHART = 'ammonia_footfall'
const THRESHOLD = 200
/** The replay begins with so many minutes, and adds one after each pause. */
const [AT_FIRST, PAUSE] = [40, 10_000]

/** No service has daily levels, so the calendar shows these: by month, from its first day on. */
// prettier-ignore
const SAMPLE_LEVELS = {
  '2021-07': [
    150, 150, 149, 148, 210, 220, 150, 150, 210, 229, 248, 150, 148, 150, 142, 145,
    146, 200, 140, 140, 139, 138, 140, null, 150, 142, 145, 146, 200, 140, 140,
  ],
  '2021-08': [150, 150, 149, 148, 210, 220, 150, 150, 210],
}

function sampleCalendar() {
  const days = Object.entries(SAMPLE_LEVELS).flatMap(([month, levels]) =>
    levels.flatMap((level, at) => (level ? [[`${month}-${String(at + 1).padStart(2, '0')}`, level] as const] : [])),
  )
  return calendar({ title: LANG.AMMONIA_LEVELS, days: Object.fromEntries(days) })
}

function minutesChart(minutes: Minute[]) {
  const points = (read: (minute: Minute) => Amount) => minutes.map((one) => ({ value: parseNumber(read(one)) ?? null }))
  const [footfalls, ammonia] = [points(({ footfall }) => footfall), points(({ ammonia }) => ammonia)]
  // Both axes end at the same value, or ammonia above the threshold could be drawn beneath its line.
  const highest = Math.max(THRESHOLD, ...[...footfalls, ...ammonia].map(({ value }) => value ?? 0))
  return series({
    ...{ kind: 'lines', title: LANG.AMMONIA_AND_FOOTFALLS, smooth: true },
    ...{ valueTitle: LANG.FOOTFALLS, rightTitle: LANG.AMMONIA, max: Math.ceil((highest + 1) / 50) * 50 },
    labels: minutes.map(({ key }) => String(key ?? '-')),
    series: [
      { name: LANG.FOOTFALLS_SERIES, colour: '#ff8811', dash: [2, 2, 20, 2, 20, 2], points: footfalls },
      { name: LANG.AMMONIA_SERIES, colour: '#a1c1f8', usesRightAxis: true, points: ammonia },
      { name: LANG.THRESOLD, colour: 'grey', dash: [1, 1], points: points(() => THRESHOLD) },
    ],
  })
}

/** The air of the washrooms against their use. */
export class AmmoniaWidgets extends Widgets {
  /** The replay ends with the last minute, with the next call, or with the home. */
  async ammoniaFootfall(): Promise<void> {
    this.cancelPending(CHART)
    const reply = await this.fetch(CHART, VantixService.getAmmoniaFootfalls())
    if (!reply) return
    const minutes = getRowsOrThrow<Minute>(reply.data ?? [])
    let shown = AT_FIRST
    const drawNext = () => this.draw(CHART, minutesChart(minutes.slice(0, shown++)))
    drawNext()
    this.runRepeatedly(CHART, PAUSE, drawNext, { times: minutes.length - AT_FIRST })
    if (reply.data) this.draw('ammonia_calendar', sampleCalendar())
  }
}
