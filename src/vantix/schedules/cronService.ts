// Cron expressions of plain numbers, as a frequency with its lists of values. The quartz style has a leading field for
// the seconds, counts the days of the week from 1, and writes "?" for whichever of date and day is not used.

export const baseFrequency = { minute: 1, hour: 2, day: 3, week: 4, month: 5, year: 6 } as const

export type CronStyle = 'default' | 'quartz'

/** In the order of the expression's fields. */
const KEYS = ['minuteValues', 'hourValues', 'dayOfMonthValues', 'monthValues', 'dayValues'] as const

export type CronKey = (typeof KEYS)[number]

/** A list is absent where its field says "every". */
export type Frequency = { base: number } & Partial<Record<CronKey, number[]>>

/** The lists that each frequency writes, by its `base`. */
const USED: Record<number, readonly CronKey[]> = {
  [baseFrequency.minute]: [],
  [baseFrequency.hour]: ['minuteValues'],
  [baseFrequency.day]: ['minuteValues', 'hourValues'],
  [baseFrequency.week]: ['minuteValues', 'hourValues', 'dayValues'],
  [baseFrequency.month]: ['minuteValues', 'hourValues', 'dayOfMonthValues'],
  [baseFrequency.year]: ['minuteValues', 'hourValues', 'dayOfMonthValues', 'monthValues'],
}

export const isUsed = (key: CronKey, base: number) => USED[base]!.includes(key)

export function valuesOf(key: CronKey, style: CronStyle): number[] {
  const [first, length] = {
    minuteValues: [0, 60] as const,
    hourValues: [0, 24] as const,
    dayOfMonthValues: [1, 31] as const,
    monthValues: [1, 12] as const,
    dayValues: [style === 'quartz' ? 1 : 0, 7] as const,
  }[key]
  return Array.from({ length }, (_, at) => first + at)
}

/** At midnight, on Sunday, on the 1st, in January. */
export const startOf = (base: number, style: CronStyle): Frequency => ({
  base,
  ...Object.fromEntries(USED[base]!.map((key) => [key, valuesOf(key, style).slice(0, 1)])),
})

/** The place of the "?" in the quartz style. */
const markedPlace = (base: number) => KEYS.indexOf(base === baseFrequency.week ? 'dayOfMonthValues' : 'dayValues')

export function setCron(frequency: Frequency, style: CronStyle): string {
  const fields = KEYS.map((key) => (isUsed(key, frequency.base) && frequency[key]?.join()) || '*')
  if (style !== 'quartz') return fields.join(' ')
  fields[markedPlace(frequency.base)] = '?'
  return ['0', ...fields].join(' ')
}

/** Undefined for what the picker cannot show: ranges, steps, names, or dates together with days of the week. */
export function fromCron(text: string, allowMultiple: boolean, style: CronStyle): Frequency | undefined {
  const fields = text.trim().split(/\s+/)
  if (style === 'quartz') fields.shift()
  if (fields.length !== KEYS.length) return undefined

  const lists: Omit<Frequency, 'base'> = {}
  for (const [at, key] of KEYS.entries()) {
    const field = fields[at]!
    if (field === '*' || (field === '?' && style === 'quartz')) continue
    const values = field.split(',').map(Number)
    if (!/^\d+(,\d+)*$/.test(field) || values.some((value) => !valuesOf(key, style).includes(value))) return undefined
    lists[key] = allowMultiple ? values : values.slice(0, 1)
  }
  const base = Object.values(baseFrequency).find(
    (base) =>
      KEYS.every((key) => !lists[key] || isUsed(key, base)) &&
      (style !== 'quartz' || fields.indexOf('?') === markedPlace(base)),
  )
  return base && { base, ...lists }
}
