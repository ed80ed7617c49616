import { refusal } from '@demo/core/route'
import { customForms } from '@demo/custom-forms/forms'
import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import type { FormType } from '../customForm'
import { getCustomFieldsCache } from '../customInputs'
import { FormBuilderController as Builder } from './FormBuilderController'
import { FIELD_PALETTE } from './palette'

async function openBuilder(type: FormType) {
  await openShell()
  return startController(new Builder(type))
}

const getFormWrites = () => demo.requests.filter(({ path, method }) => path.startsWith('form/') && method !== 'GET')
const getFieldNames = (builder: Builder) => builder.formFields.map(({ name }) => name)

test.each<[string, (builder: Builder) => Promise<unknown>, string[]]>([
  ['moving', (b) => b.moveOrAddField(b.formFields[2]!, 'shown', 0), ['Coming From', 'Name', 'Mobile No']],
  ['hiding', (b) => b.moveOrAddField(b.formFields[2]!, 'hidden'), ['Name', 'Mobile No']],
  [
    'adding',
    (b) => b.moveOrAddField(FIELD_PALETTE[1]!.field, 'shown', 1),
    ['Name', 'Enter label-name', 'Mobile No', 'Coming From'],
  ],
  ['renaming', (b) => b.updateField(b.formFields[0]!, { name: 'Guest' }), ['Guest', 'Mobile No', 'Coming From']],
])(
  '%s a field in the shared form creates one copy for the society, and does not change the shared form',
  async (_, change, shown) => {
    const builder = await openBuilder('GUARD_REGISTRATION')
    const getSharedFields = () => JSON.stringify(customForms(demo.site).fields.filter(({ society_id }) => !society_id))
    const before = getSharedFields()
    await Promise.all([change(builder), change(builder)])
    expect(getFormWrites()).toHaveLength(1)
    expect([getSharedFields(), builder.isShared, getFieldNames(builder)]).toEqual([before, false, shown])
  },
)

test('a new order is saved for each field, and a refusal is shown', async () => {
  const builder = await openBuilder('TENANT_FORM')
  demo.setReply('POST form/v1/society/:site/updatefield', refusal('Locked'))
  await builder.moveOrAddField(builder.formFields[0]!, 'shown', 1)
  expect(getFormWrites().map(({ body }) => body.order)).toEqual([0, 1, 2, 3, 4])
  expect(getFormWrites()[1]!.body.name).toBe('Employer')
  expect([getShownMessages(), getFieldNames(builder)[0]]).toEqual([['error: Locked'], 'Employer'])
})

test("a change is merged with a colleague's change, in the copy of the form that the colleague's change created", async () => {
  const [builder, colleague] = [await openBuilder('GUARD_REGISTRATION'), await openBuilder('GUARD_REGISTRATION')]
  await colleague.updateRule(colleague.formFields[2]!, { required: 1 })
  await builder.updateRule(builder.formFields[2]!, { searchable: 1 })
  expect(getFormWrites().map(({ path }) => path.split('/').at(-1))).toEqual(['addformfield', 'updatefield'])
  expect(builder.formFields.map(({ rule }) => rule)[2]).toBe('{"required":1,"searchable":1}')
})

test('after the form is saved, the screens that use it show its new field', async () => {
  const builder = await openBuilder('TENANT_FORM')
  await getCustomFieldsCache('TENANT_FORM').load()
  await builder.moveOrAddField(FIELD_PALETTE[0]!.field, 'shown')
  await builder.updateField(builder.formFields.at(-1)!, { name: 'Broker' })
  await builder.saveCustomizeFormWithField()
  await waitUntilSettled()
  expect(getCustomFieldsCache('TENANT_FORM').value!.at(-1)).toMatchObject({ col_name: 'broker_1', type: 'Date' })
})

test("a mandatory field can't be hidden, and the shared form can't be deleted", async () => {
  const builder = await openBuilder('SELF_REGISTRATION')
  await builder.moveOrAddField(builder.formFields[0]!, 'hidden')
  await builder.deleteCustomizeForm()
  expect(getFormWrites()).toEqual([])
})

test('a purpose is saved with its code and the type of the form', async () => {
  const { purposes } = await openBuilder('SELF_REGISTRATION')
  void purposes!.openPurposeDialog()
  await answerDialog({ key: 'Guest Visit' })
  expect(purposes!.list.value!.at(-1)).toMatchObject({ value: 'guest_visit', order: 1, type: 'SELF_REGISTRATION' })
})
