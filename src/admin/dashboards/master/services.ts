// What a company follows across its societies. The main API works out the figures, their bands and their colours.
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
  /** From and to, both included. Only the last band may be open. */
  f?: number | null
  t?: number | null
  /** The colour. */
  c: string
}

/** With the band that holds it. */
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

/** Whether a reply holds figures: it names a service, or is empty for a company that follows none. */
export const areFigures = (data: object) =>
  !Object.keys(data).length || Object.keys(servicesNameMap).some((service) => service in data)

/** A name or a hexadecimal colour. Anything else has no business in a style. */
export const plainColour = (colour?: string) => (/^(#[\da-f]{3,8}|[a-z]+)$/i.test(colour ?? '') ? colour : undefined)

const whole = (bound: Band['f']) => formatMoney(bound ?? 0, { decimals: 0 })

export const bandInWords = ({ f, t }: Band) => (t == null ? `≥ ${whole(f)}` : `${whole(f)} – ${whole(t)}`)
