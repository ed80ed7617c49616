// Notices, flash news, the site's information and advertisements are one kind of record, told apart by `category`.
import { LANG } from '@/common/language/texts'

interface Category {
  label: string
  /** The name in the composer's list of categories, where it differs from the label. */
  choice?: string
  /** A new record starts as one to publish. */
  publish: boolean
}

const NOTICE: Category = { label: LANG.NOTICE, publish: true }

const CATEGORIES = new Map<string, Category>([
  ['TICKER', { label: LANG.FLASH_NEWS, publish: true }],
  ['COMMON', { label: LANG.GUIDLINES_RULES, publish: true }],
  ['MEMBER', { label: LANG.MGT_FACILITY_TEAM, choice: LANG.MANAGEMENT_FACILITY_TEAM, publish: false }],
  ['HEADER', { label: LANG.HEADER_IMAGE, publish: false }],
  ['FORMS', { label: LANG.USEFUL_FORMS, publish: false }],
  ['FOOTER', { label: LANG.FOOTER_AD, publish: false }],
  ['SCREEN', { label: LANG.OVER_SCREEN_AD, choice: LANG.OVER_SCREEN, publish: false }],
])

export const NEWS = ['NOTICE', 'TICKER']
export const INFORMATION = ['COMMON', 'MEMBER', 'HEADER', 'FORMS']
export const ADVERTISEMENTS = ['FOOTER', 'SCREEN']

export const categoryOf = (name = '') => CATEGORIES.get(name) ?? NOTICE

/** Capitalised here, since some of the labels are written in lower case. */
export const labelOf = (name?: string) => categoryOf(name).label.replace(/^./, (first) => first.toUpperCase())

export const choiceOf = (name: string) => categoryOf(name).choice ?? labelOf(name)

export const isAdvertisement = (category = '') => ADVERTISEMENTS.includes(category)
