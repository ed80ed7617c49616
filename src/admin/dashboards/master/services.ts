// Here, "service" means a number that a company compares across its societies, such as open complaints or unpaid dues.
// The main API calculates each number, and the band (a range with a colour) to which it belongs.
import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

export const servicesNameMap = {
  'open-complaint': LANG.OPEN_SERVICE_REQUEST,
  'esc-complaint': LANG.ESCALATED_SERVICE_REQUEST,
  'staff-attendence': LANG.MAN_POWER,
  'billing-due': LANG.DUES_LEFT,
  'ppm-notclosed': LANG.PLANNED_OPEN_TASKS,
  visitor: LANG.VISITS,
}

export type Service = keyof typeof servicesNameMap

export const serviceGroup = {
  service: ['open-complaint', 'esc-complaint'],
  attendence: ['staff-attendence'],
  'billing-pay': ['billing-due'],
  ppm: ['ppm-notclosed'],
  visit: ['visitor'],
} satisfies Record<string, Service[]>

export type Group = keyof typeof serviceGroup

export interface Band {
  /** The lower and the upper limit, both included. Only the last band may have no upper limit. */
  f?: number | null
  t?: number | null
  /** The colour. */
  c: string
}

/**
 * The count or amount of a service in one society, such as 5 open complaints, with its band (a range with a colour).
 */
export interface SocietyFigure extends Band {
  society_id: number
  society_name: string
  /** The count or the amount. */
  u: number | string
  /** The band's level, from 1. */
  l?: number | string
}

export interface ServiceFigures {
  info?: { max_level?: number | string; def_color?: string }
  groups?: { group_name: string; data?: SocietyFigure[] }[]
}

export type Figures = Partial<Record<Service, ServiceFigures>>

/** Whether the data contains a known service. Empty data is valid too, because a company may have no services. */
export const isFiguresRecord = (data: object) =>
  !Object.keys(data).length || Object.keys(servicesNameMap).some((service) => service in data)

/** Returns only colour names and hexadecimal colours, because any other text could be harmful in a style. */
export const getSafeColour = (colour?: string) => (/^(#[\da-f]{3,8}|[a-z]+)$/i.test(colour ?? '') ? colour : undefined)

const formatBound = (bound: Band['f']) => formatMoney(bound ?? 0, { decimals: 0 })

export const describeBand = ({ f, t }: Band) =>
  t == null ? `≥ ${formatBound(f)}` : `${formatBound(f)} – ${formatBound(t)}`
