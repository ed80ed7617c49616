import { refusal } from '@demo/core/route'
import { customForms } from '@demo/custom-forms/forms'
import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import type { FormType } from '../customForm'
import { getCustomFieldsCache } from '../customInputs'
import { FormBuilderController as Builder } from './FormBuilderController'
import { PALETTE } from './palette'

async function open(type: FormType) {
  await openShell()
  return startController(new Builder(type))
}

const writes = () => demo.requests.filter(({ path, method }) => path.startsWith('form/') && method !== 'GET')
const names = (builder: Builder) => builder.formFields.map(({ name }) => name)

test.each<[string, (builder: Builder) => Promise<unknown>, string[]]>([
  ['moving', (b) => b.place(b.formFields[2]!, 'shown', 0), ['Coming From', 'Name', 'Mobile No']],
  ['hiding', (b) => b.place(b.formFields[2]!, 'hidden'), ['Name', 'Mobile No']],
  ['adding', (b) => b.place(PALETTE[1]!.field, 'shown', 1), ['Name', 'Enter label-name', 'Mobile No', 'Coming From']],
  ['renaming', (b) => b.updateField(b.formFields[0]!, { name: 'Guest' }), ['Guest', 'Mobile No', 'Coming From']],
])(
  "%s in the shared form makes one copy of the society's own, and leaves the shared one alone",
  async (_, change, shown) => {
    const builder = await open('GUARD_REGISTRATION')
    const shared = () => JSON.stringify(customForms(demo.site).fields.filter(({ society_id }) => !society_id))
    const before = shared()
    await Promise.all([change(builder), change(builder)])
    expect(writes()).toHaveLength(1)
    expect([shared(), builder.isShared, names(builder)]).toEqual([before, false, shown])
  },
)

test('a new order is saved field by field, and a refusal is told', async () => {
  const builder = await open('TENANT_FORM')
  demo.setReply('POST form/v1/society/:site/updatefield', refusal('Locked'))
  await builder.place(builder.formFields[0]!, 'shown', 1)
  expect(writes().map(({ body }) => body.order)).toEqual([0, 1, 2, 3, 4])
  expect(writes()[1]!.body.name).toBe('Employer')
  expect([getShownMessages(), names(builder)[0]]).toEqual([['error: Locked'], 'Employer'])
})

test('a change joins what a colleague has changed since, in the copy that the colleague has made', async () => {
  const [builder, colleague] = [await open('GUARD_REGISTRATION'), await open('GUARD_REGISTRATION')]
  await colleague.updateRule(colleague.formFields[2]!, { required: 1 })
  await builder.updateRule(builder.formFields[2]!, { searchable: 1 })
  expect(writes().map(({ path }) => path.split('/').at(-1))).toEqual(['addformfield', 'updatefield'])
  expect(builder.formFields.map(({ rule }) => rule)[2]).toBe('{"required":1,"searchable":1}')
})

test('a new field reaches the forms that use it once the form is saved', async () => {
  const builder = await open('TENANT_FORM')
  await getCustomFieldsCache('TENANT_FORM').load()
  await builder.place(PALETTE[0]!.field, 'shown')
  await builder.updateField(builder.formFields.at(-1)!, { name: 'Broker' })
  await builder.saveCustomizeFormWithField()
  await waitUntilSettled()
  expect(getCustomFieldsCache('TENANT_FORM').value!.at(-1)).toMatchObject({ col_name: 'broker_1', type: 'Date' })
})

test('a mandatory field is not hidden, and the shared form not deleted', async () => {
  const builder = await open('SELF_REGISTRATION')
  await builder.place(builder.formFields[0]!, 'hidden')
  await builder.deleteCustomizeForm()
  expect(writes()).toEqual([])
})

test("a purpose is saved with its code, for this form's type", async () => {
  const { purposes } = await open('SELF_REGISTRATION')
  void purposes!.edit()
  await answerDialog({ key: 'Guest Visit' })
  expect(purposes!.list.value!.at(-1)).toMatchObject({ value: 'guest_visit', order: 1, type: 'SELF_REGISTRATION' })
})
