import type { CustomField, CustomForm, FormType } from '@/admin/custom-forms/customForm'
import { LAKEVIEW } from '../accounts/people'
import { perSite } from '../core/perSite'

type FieldSample = [name: string, type: string, more?: Partial<CustomField>]

const REQUIRED_RULE = { rule: '{"required":1}' }
const withOptions = (...choices: string[]) => ({ option: JSON.stringify(choices) })

const VISITOR_FIELDS: FieldSample[] = [
  ['Name', 'Text', { is_system: 1, data: { mandatory: true }, ...REQUIRED_RULE }],
  ['Mobile No', 'Number', { is_system: 1, data: { mandatory: true }, ...REQUIRED_RULE }],
  ['Coming From', 'Text', { is_system: 1 }],
  ['Vehicle No', 'Text', { is_system: 1, is_enable: 0 }],
]

const SAMPLE_FORMS: [FormType, owner: number, FieldSample[]][] = [
  ['GUARD_REGISTRATION', 0, VISITOR_FIELDS],
  ['SELF_REGISTRATION', 0, VISITOR_FIELDS],
  ['BILL_PLAN_FORM', 0, [['Cost Centre', 'Text']]],
  ['TENANT_FORM', 0, [['Employer', 'Text']]],
  ['USER_CHARGE_FORM', 0, [['Reference No', 'Text']]],
  ['USER_INDV_CHARGE_FORM', 0, [['Reference No', 'Text']]],
  ['UNIT_OWNER_FORM', 0, [['Membership No', 'Text']]],
  [
    'TENANT_FORM',
    LAKEVIEW,
    [
      ['Employer', 'Text'],
      ['Household', 'Multiple', withOptions('Family', 'Single', 'Company lease')],
      ['Occupants', 'Number'],
      ['Police Verification', 'Date'],
      ['Keeps Pets', 'Toggle'],
      ['Broker', 'Text', { is_enable: 0 }],
    ],
  ],
  // The form builder does not know this type of form. Its rules are plain text, and not JSON.
  [
    'REFERRAL_FORM' as FormType,
    0,
    [
      ['Name', 'Text', { rule: 'required' }],
      ['Phone No', 'Text', { rule: 'required' }],
      ['Society Name', 'Text'],
      ['City', 'Text'],
      ['Units', 'Number'],
    ],
  ],
]

export const customForms = perSite(() => {
  const forms: CustomForm[] = SAMPLE_FORMS.map(([type, society_id], n) => ({ id: n + 1, type, society_id }))
  const fields = SAMPLE_FORMS.flatMap(([, society_id, samples], n) =>
    samples.map(([name, type, otherFields], order): CustomField & { id: number } => ({
      ...{ id: (n + 1) * 10 + order, form_id: n + 1, society_id, name, type, order },
      col_name: name.toLowerCase().replaceAll(' ', '_'),
      ...{ is_enable: 1, is_system: 0, option: null, default_value: null, rule: null, data: null },
      ...otherFields,
    })),
  )
  return { forms, fields }
})
