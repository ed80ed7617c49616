// Notices, flash news, site information and advertisements are the same kind of record. They differ in `category`.
import { LANG } from '@/common/language/texts'

interface Category {
  label: string
  /** The label in the notice form's list of categories, if it differs from `label`. */
  choiceLabel?: string
  /** Whether residents see a record only after it is published. If so, the form suggests publishing a new record. */
  needsPublishing: boolean
}

const NOTICE: Category = { label: LANG.NOTICE, needsPublishing: true }

const CATEGORIES = new Map<string, Category>([
  ['TICKER', { label: LANG.FLASH_NEWS, needsPublishing: true }],
  ['COMMON', { label: LANG.GUIDLINES_RULES, needsPublishing: true }],
  ['MEMBER', { label: LANG.MGT_FACILITY_TEAM, choiceLabel: LANG.MANAGEMENT_FACILITY_TEAM, needsPublishing: false }],
  ['HEADER', { label: LANG.HEADER_IMAGE, needsPublishing: false }],
  ['FORMS', { label: LANG.USEFUL_FORMS, needsPublishing: false }],
  ['FOOTER', { label: LANG.FOOTER_AD, needsPublishing: false }],
  ['SCREEN', { label: LANG.OVER_SCREEN_AD, choiceLabel: LANG.OVER_SCREEN, needsPublishing: false }],
])

export const NEWS_CATEGORIES = ['NOTICE', 'TICKER']
export const INFORMATION_CATEGORIES = ['COMMON', 'MEMBER', 'HEADER', 'FORMS']
export const ADVERTISEMENT_CATEGORIES = ['FOOTER', 'SCREEN']

export const getCategory = (name = '') => CATEGORIES.get(name) ?? NOTICE

/** Some labels are written in lower case. */
export const getCategoryLabel = (name?: string) => getCategory(name).label.replace(/^./, (first) => first.toUpperCase())

export const getCategoryChoiceLabel = (name: string) => getCategory(name).choiceLabel ?? getCategoryLabel(name)

export const isAdvertisement = (category = '') => ADVERTISEMENT_CATEGORIES.includes(category)
