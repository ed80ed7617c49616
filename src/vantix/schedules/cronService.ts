// Converts cron expressions to lists of values, and back. In the variant "quartz", the first field is for the seconds,
// and the days of the week count from 1.

export const baseFrequency = { minute: 1, hour: 2, day: 3, week: 4, month: 5, year: 6 } as const

export type CronStyle = 'default' | 'quartz'

/** The lists of values, in the order of the fields in a cron expression. */
const CRON_KEYS = ['minuteValues', 'hourValues', 'dayOfMonthValues', 'monthValues', 'dayValues'] as const

export type CronKey = (typeof CRON_KEYS)[number]

/** The chosen values. A missing list means that all values are chosen, which is "*" in the cron expression. */
export type Frequency = { base: number } & Partial<Record<CronKey, number[]>>

/**
 * For each frequency, the lists of values that the cron expression can contain. The picker doesn't show `minuteValues`.
 */
const CRON_KEYS_BY_FREQUENCY: Record<number, readonly CronKey[]> = {
  [baseFrequency.minute]: [],
  [baseFrequency.hour]: ['minuteValues'],
  [baseFrequency.day]: ['minuteValues', 'hourValues'],
  [baseFrequency.week]: ['minuteValues', 'hourValues', 'dayValues'],
  [baseFrequency.month]: ['minuteValues', 'hourValues', 'dayOfMonthValues'],
  [baseFrequency.year]: ['minuteValues', 'hourValues', 'dayOfMonthValues', 'monthValues'],
}

export const usesKey = (key: CronKey, base: number) => CRON_KEYS_BY_FREQUENCY[base]!.includes(key)

export function getAllowedCronValues(key: CronKey, style: CronStyle): number[] {
  const [first, length] = {
    minuteValues: [0, 60] as const,
    hourValues: [0, 24] as const,
    dayOfMonthValues: [1, 31] as const,
    monthValues: [1, 12] as const,
    dayValues: [style === 'quartz' ? 1 : 0, 7] as const,
  }[key]
  return Array.from({ length }, (_, at) => first + at)
}

/** Contains the first value of each list: midnight, Sunday, the 1st, January. */
export const createDefaultFrequency = (base: number, style: CronStyle): Frequency => ({
  base,
  ...Object.fromEntries(
    CRON_KEYS_BY_FREQUENCY[base]!.map((key) => [key, getAllowedCronValues(key, style).slice(0, 1)]),
  ),
})

/** A quartz expression can't contain both a day of the month and a day of the week. The unused field is "?". */
const getQuestionMarkIndex = (base: number) =>
  CRON_KEYS.indexOf(base === baseFrequency.week ? 'dayOfMonthValues' : 'dayValues')

export function setCron(frequency: Frequency, style: CronStyle): string {
  const fields = CRON_KEYS.map((key) => (usesKey(key, frequency.base) && frequency[key]?.join()) || '*')
  if (style !== 'quartz') return fields.join(' ')
  fields[getQuestionMarkIndex(frequency.base)] = '?'
  return ['0', ...fields].join(' ')
}

/**
 * Returns undefined for what the picker can't show: ranges, steps, names, and days of the month together with days of
 * the week.
 */
export function fromCron(text: string, allowMultiple: boolean, style: CronStyle): Frequency | undefined {
  const fields = text.trim().split(/\s+/)
  if (style === 'quartz') fields.shift()
  if (fields.length !== CRON_KEYS.length) return undefined

  const lists: Omit<Frequency, 'base'> = {}
  for (const [at, key] of CRON_KEYS.entries()) {
    const field = fields[at]!
    if (field === '*' || (field === '?' && style === 'quartz')) continue
    const values = field.split(',').map(Number)
    if (!/^\d+(,\d+)*$/.test(field) || values.some((value) => !getAllowedCronValues(key, style).includes(value)))
      return undefined
    lists[key] = allowMultiple ? values : values.slice(0, 1)
  }
  const base = Object.values(baseFrequency).find(
    (base) =>
      CRON_KEYS.every((key) => !lists[key] || usesKey(key, base)) &&
      (style !== 'quartz' || fields.indexOf('?') === getQuestionMarkIndex(base)),
  )
  return base && { base, ...lists }
}
