import { VantixService } from '@/admin/services/VantixService'
import type { Amount } from '@/common/format/money'
import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { parseNumber } from '@/common/ui/inputs/fields'
import { createCalendar, createSeriesChart } from './charts'
import { Widgets } from './Widgets'

type Minute = Record<'key' | 'footfall' | 'ammonia', Amount>

const REPLAY_CHART = 'ammonia_footfall'
const AMMONIA_THRESHOLD = 200
/** The chart starts with this many minutes, and adds another minute after each interval. */
const [INITIAL_MINUTES, REPLAY_INTERVAL_MS] = [40, 10_000]

/** Sample data, because no service provides daily levels. Each list begins with the first day of its month. */
// prettier-ignore
const SAMPLE_AMMONIA_LEVELS = {
  '2021-07': [
    150, 150, 149, 148, 210, 220, 150, 150, 210, 229, 248, 150, 148, 150, 142, 145,
    146, 200, 140, 140, 139, 138, 140, null, 150, 142, 145, 146, 200, 140, 140,
  ],
  '2021-08': [150, 150, 149, 148, 210, 220, 150, 150, 210],
}

function createSampleAmmoniaCalendar() {
  const days = Object.entries(SAMPLE_AMMONIA_LEVELS).flatMap(([month, levels]) =>
    levels.flatMap((level, at) => (level ? [[`${month}-${String(at + 1).padStart(2, '0')}`, level] as const] : [])),
  )
  return createCalendar({ title: LANG.AMMONIA_LEVELS, days: Object.fromEntries(days) })
}

function createMinutesChart(minutes: Minute[]) {
  const getPoints = (getValue: (minute: Minute) => Amount) =>
    minutes.map((one) => ({ value: parseNumber(getValue(one)) ?? null }))
  const [footfalls, ammonia] = [getPoints(({ footfall }) => footfall), getPoints(({ ammonia }) => ammonia)]
  // Both axes have the same maximum. Otherwise, ammonia above the threshold could be drawn below the threshold's line.
  const highest = Math.max(AMMONIA_THRESHOLD, ...[...footfalls, ...ammonia].map(({ value }) => value ?? 0))
  return createSeriesChart({
    ...{ kind: 'lines', title: LANG.AMMONIA_AND_FOOTFALLS, smooth: true },
    ...{ valueTitle: LANG.FOOTFALLS, rightTitle: LANG.AMMONIA, max: Math.ceil((highest + 1) / 50) * 50 },
    labels: minutes.map(({ key }) => String(key ?? '-')),
    series: [
      { name: LANG.FOOTFALLS_SERIES, colour: '#ff8811', dash: [2, 2, 20, 2, 20, 2], points: footfalls },
      { name: LANG.AMMONIA_SERIES, colour: '#a1c1f8', usesRightAxis: true, points: ammonia },
      { name: LANG.THRESOLD, colour: 'grey', dash: [1, 1], points: getPoints(() => AMMONIA_THRESHOLD) },
    ],
  })
}

/** The ammonia in the washrooms, compared with the number of visitors. */
export class AmmoniaWidgets extends Widgets {
  /** Replays the data: each step adds one minute of data to the chart. */
  async ammoniaFootfall(): Promise<void> {
    this.cancelReadsAndTimers(REPLAY_CHART)
    const reply = await this.getReplyOrThrow(REPLAY_CHART, VantixService.getAmmoniaFootfalls())
    if (!reply) return
    const minutes = getRowsOrThrow<Minute>(reply.data ?? [])
    let shownCount = INITIAL_MINUTES
    const drawNext = () => this.drawChart(REPLAY_CHART, createMinutesChart(minutes.slice(0, shownCount++)))
    drawNext()
    this.runRepeatedly(REPLAY_CHART, REPLAY_INTERVAL_MS, drawNext, { times: minutes.length - INITIAL_MINUTES })
    if (reply.data) this.drawChart('ammonia_calendar', createSampleAmmoniaCalendar())
  }
}
