// The kinds of chart that a widget can draw. Each loads with its first use.
import { defineAsyncComponent, type Component } from 'vue'
import { isRecord } from '@/common/markup/values'

/** A chart as state: its view, and what that is given. */
export interface ChartState<Props = Record<string, unknown>> {
  view: Component
  props: Props
}

/** The props, and members of them, that hold records. All others hold texts and numbers. */
const RECORD_PROPS = ['props', 'slices', 'series', 'points', 'bands', 'spans', 'tips', 'days']

/**
 * A copy without stray records. Markup can put one in the place of a colour or a label. The engine would take it for
 * settings of its own, and build any element that it describes, also one with a script.
 */
function removeStrayRecords(value: unknown, name: string): unknown {
  if (Array.isArray(value)) return value.map((item) => removeStrayRecords(item, name))
  // The legend's style would load an address that markup has put there.
  if (name === 'colour' && /[/\\:]/.test(String(value))) return undefined
  if (!isRecord(value)) return value
  if (!RECORD_PROPS.includes(name)) return undefined
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, removeStrayRecords(member, key)]))
}

function defineChart<Props extends object>(load: () => Promise<{ default: new () => { $props: Props } }>) {
  const view = defineAsyncComponent(load)
  return (props: Props) => ({ view, props: removeStrayRecords(props, 'props') }) as ChartState
}

/** A pie or a doughnut. */
export const createPieChart = defineChart(() => import('@/common/charts/Chart.vue'))

/** Columns, bars or lines, by category; side by side or stacked. */
export const createSeriesChart = defineChart(() => import('@/common/charts/SeriesChart.vue'))

/** A share in per cent, over coloured bands. */
export const createGauge = defineChart(() => import('@/common/charts/Gauge.vue'))

/** One value over time, on a linear or a logarithmic scale. */
export const createTimeChart = defineChart(() => import('@/common/charts/TimeChart.vue'))

/** Periods as bars in named rows. */
export const createTimeline = defineChart(() => import('@/common/charts/SpanChart.vue'))

/** A value a day, as shades on a calendar. */
export const createCalendar = defineChart(() => import('@/common/charts/CalendarChart.vue'))
