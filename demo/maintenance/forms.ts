import { FORM_TYPE, INVOICE_FORM, PPM_CONSTANT, STOCK_CONSTANT } from '@/vantix/records/constants'
import type { FieldRule, FieldType, StoredField } from '@/vantix/records/form'
import { LAKEVIEW } from '../accounts/people'
import { success, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { LOG_BOOKS } from './logBooks'

declare module '../core/route' {
  interface Site {
    forms: ReturnType<typeof createSampleForms>
  }
}

/** The site id of the system fields, which all sites can use. */
const GLOBAL_SITE_ID = 0

export type DemoField = StoredField & { society_id: number }

interface DemoForm {
  id: number
  society_id: number
  type: string
  name: string
  field_ids: number[]
}

export type Forms = { fields: DemoField[]; forms: DemoForm[] }

const { AMC_FORM, ASSET, BREAKDOWN, COMPLIANCE, ITEM_FORM, LOCATION, PM, VENDOR, WORK_ORDER } = FORM_TYPE
const JOB_FORMS = [WORK_ORDER, BREAKDOWN]

type FieldSample = [name: string, type: FieldType, forms: string[], choices?: string[]]

const SYSTEM_FIELDS: FieldSample[] = [
  ['Name', 'text', [...JOB_FORMS, AMC_FORM, COMPLIANCE, ASSET, LOCATION, VENDOR, PM]],
  ['Sequence No', 'text', [...JOB_FORMS, ASSET]],
  ['From', 'date', [AMC_FORM]],
  ['To', 'date', [AMC_FORM]],
  ['Type', 'dropdown', [AMC_FORM], ['COMPREHENSIVE', 'NON COMPREHENSIVE', 'SEMI COMPREHENSIVE']],
  ['Status', 'dropdown', [AMC_FORM, COMPLIANCE], ['ACTIVE', 'OPEN', 'EXPIRED', 'CANCELLED']],
  ['Due Date', 'date', [...JOB_FORMS, COMPLIANCE]],
  ['Type', 'dropdown', JOB_FORMS, ['PLANNED', 'UNPLANNED', 'INSPECTION']],
  ['Status', 'dropdown', JOB_FORMS, ['OPEN', 'STARTED', 'HOLD', 'COMPLETED', 'CANCELLED']],
  ['Priority', 'dropdown', JOB_FORMS, ['Emergency', 'High', 'Normal', 'Low', 'Lowest']],
  ['Breakdown Hours', 'number', [BREAKDOWN]],
  ['Assigned', 'select_employee', JOB_FORMS],
  ['Asset', 'select-asset', [...JOB_FORMS, AMC_FORM, COMPLIANCE, PM]],
  ['location', 'select_location', [ASSET]],
  ['Address', 'text', [LOCATION, VENDOR]],
  ['Email', 'email', [VENDOR]],
  ['Vendor', 'select-vendor', [AMC_FORM]],
  ['parent', 'dropdown', [LOCATION]],
]

const CUSTOM_FIELDS: FieldSample[] = [
  ['Make', 'text', [ASSET]],
  ['Serial No', 'text', [ASSET]],
  ['Run Hours', 'number', [ASSET]],
  ['Initial Cost', 'currency', [ASSET]],
  ['Warranty Date', 'date', [ASSET]],
  ['Last Inspected', 'datetime', [ASSET]],
  ['Service Email', 'email', [ASSET]],
  ['Under Contract', 'toggle', [ASSET]],
  ['Condition', 'dropdown', [ASSET], ['Good', 'Fair', 'Poor']],
  ['Manuals', 'file', [ASSET]],
  ['Photos', 'picture', [ASSET, LOCATION, ...JOB_FORMS]],
  ['Permit No', 'text', JOB_FORMS],
  ['Shift', 'dropdown', JOB_FORMS, ['Morning', 'Evening', 'Night']],
  ['Material Cost', 'currency', JOB_FORMS],
  ['Floor Area', 'number', [LOCATION]],
  ['Contact Person', 'text', [VENDOR]],
  ['Phone', 'text', [VENDOR]],
  ['Contract Value', 'currency', [AMC_FORM]],
  ['Certificate No', 'text', [COMPLIANCE]],
  ['Documents', 'file', [AMC_FORM, COMPLIANCE]],
  ['Brand', 'text', [ITEM_FORM]],
  ['Data Sheets', 'file', [ITEM_FORM]],
]

const READING_FIELDS: FieldSample[] = [
  ...['Start Time', 'End Time'].map((name): FieldSample => [name, 'datetime', [FORM_TYPE.READING]]),
  ...['Duration', 'Start Unit', 'End Unit', 'Total Unit', 'Fuel'].map((name): FieldSample => [
    name,
    'number',
    [FORM_TYPE.READING],
  ]),
]

const FIELD_RULES: FieldRule[] = [
  { action: 'update:date', what: 'Duration', how: ['End Time', '-', 'Start Time'] },
  { action: 'update:number', what: 'Total Unit', how: ['End Unit', '-', 'Start Unit'] },
]

const SAMPLE_FIELDS = [...SYSTEM_FIELDS, ...CUSTOM_FIELDS, ...READING_FIELDS]

function createSampleField(sample: FieldSample, n: number): DemoField {
  const [name, type, [form_type], choices] = sample
  const isSystem = !CUSTOM_FIELDS.includes(sample)
  return {
    id: n + 1,
    society_id: isSystem ? GLOBAL_SITE_ID : LAKEVIEW,
    name,
    col_name: name[0]!.toUpperCase() + name.slice(1),
    type,
    option: choices ? JSON.stringify(choices) : null,
    order: n,
    is_system: isSystem ? 1 : 0,
    is_enable: 1,
    form_type,
    data: {
      tag: (form_type === ITEM_FORM ? STOCK_CONSTANT : PPM_CONSTANT).FIELD.TAG,
      action_event: FIELD_RULES.filter(({ how }) => how.includes(name)),
    },
  }
}

const isAvailableAtSite = (field: DemoField, site: number) =>
  field.society_id === GLOBAL_SITE_ID || field.society_id === site

function cloneForms({ fields, forms }: Forms, society_id: number, types: string[]): void {
  for (const type of types) {
    if (forms.some((form) => form.society_id === society_id && form.type === type)) continue
    const formFields = fields.filter(
      (field) => isAvailableAtSite(field, society_id) && SAMPLE_FIELDS[field.id - 1]?.[2].includes(type),
    )
    forms.push({ id: nextId(forms), society_id, type, name: type, field_ids: formFields.map(({ id }) => id) })
  }
}

/** Only Lakeview has forms at first. Another site gets its forms when the client clones them. */
export function createSampleForms(): Forms {
  const store = { fields: SAMPLE_FIELDS.map(createSampleField), forms: [] }
  cloneForms(store, LAKEVIEW, [...Object.values({ ...FORM_TYPE, ...STOCK_CONSTANT.FORM_TYPE }), INVOICE_FORM])
  return store
}

export function getForms({ fields, forms }: Forms, site: number, types: string[]) {
  return forms
    .filter(({ society_id, type }) => society_id === site && types.includes(type))
    .map(({ field_ids, ...form }) => ({ ...form, fields: fields.filter(({ id }) => field_ids.includes(id)) }))
}

export const formRoutes: Routes = {
  'POST form/v2/society/:site/global/forms/clone': ({ params, body }, { forms }) => {
    cloneForms(forms, Number(params.site), body.types)
    return success({ successes: getForms(forms, Number(params.site), body.types) })
  },
  'GET form/v2/society/:site/form/type/all': ({ params, query }, { forms }) =>
    success(
      query.type === FORM_TYPE.LOG ? LOG_BOOKS : getForms(forms, Number(params.site), query.type?.split(',') ?? []),
    ),
  'GET form/v2/society/:site/field': ({ params, query }, { forms }) =>
    success(
      forms.fields.filter((field) => isAvailableAtSite(field, Number(params.site)) && field.data?.tag === query.tag),
    ),
}
