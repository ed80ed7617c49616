// The fields for both the form of a new item and the view of a stored one.
import { LANG } from '@/common/language/texts'
import { site } from '@/vantix/frame/siteCaches'
import type { PPMField } from '@/vantix/records/form'
import { addCategory, addTax, addUnit } from '../lookups/addChoices'
import { itemCategories, measuringUnits, taxes } from '../lookups/lists'

export const LOOK_UP_FIELDS = [
  { key: 'Category', label: LANG.CATEGORY, list: itemCategories, create: addCategory, hint: LANG.ADD_CATEGORY_HERE },
  { key: 'Unit', label: LANG.MEASURING_UNIT, list: measuringUnits, create: addUnit, hint: LANG.ADD_UNIT_HERE },
  { key: 'Tax', label: LANG.TAX, list: taxes, create: addTax, hint: LANG.ADD_TAX_HERE },
] as const

/** The codes are texts, because a number would lose a leading zero. */
export const TYPED_FIELDS = [
  { name: 'Name', col_name: LANG.NAME, type: 'text' },
  { name: 'HSN Code', col_name: LANG.HSN_CODE, type: 'text' },
  { name: 'Location/Bin', col_name: LANG.LOCATION_BIN, type: 'text' },
  { name: 'Bar Code', col_name: LANG.BAR_CODE, type: 'text' },
  { name: 'Qr Code', col_name: LANG.ITEM_QR_CODE, type: 'text' },
  { name: 'Purchase Price', col_name: LANG.PURCHASE_PRICE, type: 'currency' },
  { name: 'Sales Price', col_name: LANG.SALES_PRICE, type: 'currency' },
] as const

export const STOCK_LEVEL_LABELS = {
  'Min Stock': LANG.MIN_STOCK,
  'Max Stock': LANG.MAX_STOCK,
  'Reorder Level': LANG.REORDER_LEVEL,
}

const FIXED_KEYS: string[] = [
  ...LOOK_UP_FIELDS.map(({ key }) => key),
  ...TYPED_FIELDS.map(({ name }) => name),
  'Item Image',
]

/** The custom fields of this item. The site's item form defines them. */
export const getCustomFields = (values: object): PPMField[] =>
  site.allForms.ITEM_FORM?.fields.filter(({ name }) => name in values && !FIXED_KEYS.includes(name)) ?? []

/** Stored codes are numbers. But a code such as "0123" is stored as a text, because a number would lose the zero. */
export const toHsnCode = (typed: unknown) => (String(Number(typed)) === typed ? Number(typed) : typed)
