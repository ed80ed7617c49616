// What each type of component can be told, and when it has been told enough.
import { Activity, ClipboardList, FileText, MessageSquare, Package, Users, Zap, type IconNode } from 'lucide'
import { parseJsonList } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { site } from '../frame/siteCaches'
import type { ReportComponent } from '../records/report'
import type { ResourceKind } from './ResourceLists'

interface Panel {
  icon: IconNode
  /** `summary` and `date_field` are the component's own keys; the others are those of its `option`. */
  fields: (component: ReportComponent) => Fields
  /** Where its resources come from. Without it, the option's `key` says so. */
  kind?: ResourceKind
  label: string
}

const choice = (label: string, labels: Record<string, string>): Field => ({
  type: 'choice',
  label,
  choices: toChoices(labels),
})

const summary: Field = { type: 'checkbox', label: LANG.DISPLAY_SUMMARY }
const METERS = { 0: LANG.ELECTRICITY, 1: LANG.WATER, 2: LANG.OTHER }
const OF_ANY_ORDER = { assets: LANG.ASSET, asset_categories: LANG.ASSET_CATEGORIES, locations: LANG.VENDOR_LOCATIONS }
const warehouses = () => Object.fromEntries(site.warehouses.map(({ uuid, Name }) => [uuid, Name]))

const PANELS: Record<string, Panel> = {
  electricity: {
    icon: Zap,
    fields: () => ({ summary, meter_type: { ...choice(LANG.METER_TYPE, METERS), disabled: true } }),
    kind: 'logging_assets',
    label: LANG.ASSETS,
  },
  iot: {
    icon: Activity,
    fields: () => ({ summary, type: choice(LANG.TYPE, { 'v1/readings': LANG.DG_READINGS }) }),
    kind: 'logging_assets',
    label: LANG.ASSETS,
  },
  inventory: {
    icon: Package,
    fields: () => ({
      summary,
      date_field: choice(LANG.DATE_FIELD, { cr: LANG.CREATED_DATE, dt: LANG.ORDER_DATE }),
      warehouse: choice(LANG.WAREHOUSE, warehouses()),
    }),
    kind: 'items',
    label: LANG.ITEMS,
  },
  manpower: {
    icon: Users,
    fields: () => ({ summary, key: choice(LANG.RESOURCE_TYPE, { staff_categories: LANG.STAFF_CATEGORIES }) }),
    kind: 'staff_categories',
    label: LANG.RESOURCES,
  },
  wolist: {
    icon: ClipboardList,
    fields: ({ option }) => ({
      summary,
      key: choice(LANG.RESOURCE_TYPE, {
        ...(!option?.breakdown && { pm_categories: LANG.PM_CATEGORIES }),
        ...OF_ANY_ORDER,
      }),
    }),
    label: LANG.RESOURCES,
  },
  complaint: { icon: MessageSquare, fields: () => ({}), kind: 'complaint_categories', label: LANG.CATEGORIES },
}

export const panelOf = ({ type }: ReportComponent): Panel =>
  PANELS[type] ?? { icon: FileText, fields: () => ({}), label: LANG.RESOURCES }

export type OptionValues = ReturnType<typeof optionValuesOf>

export const optionValuesOf = ({ summary, date_field, option }: ReportComponent) => ({ ...option, summary, date_field })

/** Another kind of resource (`key`) empties the chosen ones. */
export const withOptions = ({ option: before }: ReportComponent, { summary, date_field, ...option }: OptionValues) => ({
  summary,
  date_field,
  option: option.key === before?.key ? option : { ...option, resources: [] },
})

export function areOptionsReady({ type, option }: ReportComponent): boolean {
  const isNamed = type === 'inventory' ? option?.warehouse : type !== 'wolist' || option?.key?.trim()
  return Boolean(parseJsonList(option?.resources).length && isNamed)
}

export function areParamsReady({ display_params }: ReportComponent): boolean {
  const params = parseJsonList(display_params)
  return params.length > 0 && params.every(({ name }) => name?.trim())
}

export const isReady = (component: ReportComponent) => areOptionsReady(component) && areParamsReady(component)
