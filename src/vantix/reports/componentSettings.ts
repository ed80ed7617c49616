// The options of each type of report component, and the checks that a component is completely configured.
import { Activity, ClipboardList, FileText, MessageSquare, Package, Users, Zap, type IconNode } from 'lucide'
import { parseJsonList } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { site } from '../frame/siteCaches'
import type { ReportComponent } from '../records/report'
import type { ResourceKind } from './ResourceLists'

interface ComponentSettings {
  icon: IconNode
  /** `summary` and `date_field` are stored in the component, all other fields in its `option`. */
  getFields: (component: ReportComponent) => Fields
  /** The kind of records to choose from. If this is missing, the person chooses the kind (`option.key`). */
  resourceKind?: ResourceKind
  resourceLabel: string
}

const createChoiceField = (label: string, labels: Record<string, string>): Field => ({
  type: 'choice',
  label,
  choices: toChoices(labels),
})

const SUMMARY_FIELD: Field = { type: 'checkbox', label: LANG.DISPLAY_SUMMARY }
const METER_TYPES = { 0: LANG.ELECTRICITY, 1: LANG.WATER, 2: LANG.OTHER }
const WORK_ORDER_RESOURCE_LABELS = {
  assets: LANG.ASSET,
  asset_categories: LANG.ASSET_CATEGORIES,
  locations: LANG.VENDOR_LOCATIONS,
}
const getWarehouseLabels = () => Object.fromEntries(site.warehouses.map(({ uuid, Name }) => [uuid, Name]))

const COMPONENT_SETTINGS: Record<string, ComponentSettings> = {
  electricity: {
    icon: Zap,
    getFields: () => ({
      summary: SUMMARY_FIELD,
      meter_type: { ...createChoiceField(LANG.METER_TYPE, METER_TYPES), disabled: true },
    }),
    resourceKind: 'logging_assets',
    resourceLabel: LANG.ASSETS,
  },
  iot: {
    icon: Activity,
    getFields: () => ({
      summary: SUMMARY_FIELD,
      type: createChoiceField(LANG.TYPE, { 'v1/readings': LANG.DG_READINGS }),
    }),
    resourceKind: 'logging_assets',
    resourceLabel: LANG.ASSETS,
  },
  inventory: {
    icon: Package,
    getFields: () => ({
      summary: SUMMARY_FIELD,
      date_field: createChoiceField(LANG.DATE_FIELD, { cr: LANG.CREATED_DATE, dt: LANG.ORDER_DATE }),
      warehouse: createChoiceField(LANG.WAREHOUSE, getWarehouseLabels()),
    }),
    resourceKind: 'items',
    resourceLabel: LANG.ITEMS,
  },
  manpower: {
    icon: Users,
    getFields: () => ({
      summary: SUMMARY_FIELD,
      key: createChoiceField(LANG.RESOURCE_TYPE, { staff_categories: LANG.STAFF_CATEGORIES }),
    }),
    resourceKind: 'staff_categories',
    resourceLabel: LANG.RESOURCES,
  },
  wolist: {
    icon: ClipboardList,
    getFields: ({ option }) => ({
      summary: SUMMARY_FIELD,
      key: createChoiceField(LANG.RESOURCE_TYPE, {
        ...(!option?.breakdown && { pm_categories: LANG.PM_CATEGORIES }),
        ...WORK_ORDER_RESOURCE_LABELS,
      }),
    }),
    resourceLabel: LANG.RESOURCES,
  },
  complaint: {
    icon: MessageSquare,
    getFields: () => ({}),
    resourceKind: 'complaint_categories',
    resourceLabel: LANG.CATEGORIES,
  },
}

export const getComponentSettings = ({ type }: ReportComponent): ComponentSettings =>
  COMPONENT_SETTINGS[type] ?? { icon: FileText, getFields: () => ({}), resourceLabel: LANG.RESOURCES }

export type OptionValues = ReturnType<typeof getComponentOptions>

export const getComponentOptions = ({ summary, date_field, option }: ReportComponent) => ({
  ...option,
  summary,
  date_field,
})

/** If the kind of resource (`key`) changes, the chosen resources are removed, because they no longer fit. */
export const toOptionsChange = (
  { option: storedOption }: ReportComponent,
  { summary, date_field, ...option }: OptionValues,
) => ({
  summary,
  date_field,
  option: option.key === storedOption?.key ? option : { ...option, resources: [] },
})

export function areOptionsComplete({ type, option }: ReportComponent): boolean {
  const hasRequiredOption = type === 'inventory' ? option?.warehouse : type !== 'wolist' || option?.key?.trim()
  return Boolean(parseJsonList(option?.resources).length && hasRequiredOption)
}

export function areParamsComplete({ display_params }: ReportComponent): boolean {
  const params = parseJsonList(display_params)
  return params.length > 0 && params.every(({ name }) => name?.trim())
}

export const isComponentComplete = (component: ReportComponent) =>
  areOptionsComplete(component) && areParamsComplete(component)
