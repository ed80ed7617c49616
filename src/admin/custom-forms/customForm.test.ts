import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { containsSharedFields, addMissingColumnNames, mergeRules, type CustomField } from './customForm'
import { CustomFormService } from './CustomFormService'
import { getCustomFieldsCache, createCustomInputs } from './customInputs'

const createField = (properties: Partial<CustomField>): CustomField => ({
  type: 'Text',
  is_enable: 1,
  is_system: 0,
  ...properties,
})
const createHiddenField = (col_name?: string) => createField({ name: 'Phone', col_name, is_enable: 0 })
const PHONE_COLUMNS = ['phone', ...Array.from({ length: 25 }, (_, n) => `phone_${n + 1}`)]

test.each([
  [['Phone No', 'Phone No', 'phone no'].map((name) => createField({ name })), ['phone_no', 'phone_no_1', 'phone_no_2']],
  [
    [createField({}), createField({}), createHiddenField(), createField({ name: 'Gate', is_system: 1 })],
    ['col_name', 'col_name_1', undefined, undefined],
  ],
  [
    [createField({ name: 'Phone' }), ...PHONE_COLUMNS.map(createHiddenField)],
    ['phone_26', ...PHONE_COLUMNS],
  ],
])('no two fields get the same column name (%#)', (fields, names) => {
  expect(addMissingColumnNames(fields).map(({ col_name }) => col_name)).toEqual(names)
})

test('changing one rule keeps the others', () => {
  expect(mergeRules(createField({ rule: null }), { required: 1 }).rule).toBe('{"required":1}')
  expect(mergeRules(createField({ rule: '{"length":5}' }), { searchable: 1 }).rule).toBe('{"length":5,"searchable":1}')
})

test("the first save creates the society's own form, which applies until it is deleted", async () => {
  await openShell()
  const type = 'BILL_PLAN_FORM'
  const getForm = async () => (await CustomFormService.getAllFormByType(type)).data![0]!
  const shared = (await CustomFormService.getAllFieldsByType(type)).data!
  expect(containsSharedFields(shared)).toBe(true)

  const zone = createField({ name: 'Zone', col_name: 'zone', type: 'Multiple', option: '["North"]', order: -1 })
  await CustomFormService.addCloneForm(await getForm(), [
    ...shared,
    createHiddenField('phone'),
    mergeRules(zone, { required: 1 }),
  ])
  const { body } = demo.requests.at(-1)!
  expect(body.form).toEqual({ form_type: type, form_name: 'BILL_PLAN_FORM _ 0' })
  expect(body.fields.at(-1).rule).toEqual({ required: 1 })

  const inputs = createCustomInputs(await getCustomFieldsCache(type).load())
  expect(Object.keys(inputs)).toEqual(['zone', 'cost_centre'])
  expect(inputs.zone).toMatchObject({ type: 'choice', required: true, choices: [{ value: 'North' }] })
  const renamed = createCustomInputs(getCustomFieldsCache(type).value, { zone: 'East' }).zone
  expect(renamed).toMatchObject({ choices: [{ value: 'North' }, { value: 'East', label: 'East' }] })
  const isZoneRequired = (stored: object) =>
    createCustomInputs(getCustomFieldsCache(type).value, {}, { ...stored }).zone!.required
  expect([{}, { zone: '' }, { zone: 'North' }].map(isZoneRequired)).toEqual([false, false, true])

  await CustomFormService.deleteForm((await getForm()).id)
  await getCustomFieldsCache(type).reload()
  expect(getCustomFieldsCache(type).value).toEqual(shared)
})
