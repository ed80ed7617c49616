import { refusal, success } from '@demo/core/route'
import { getTemplates } from '@demo/templates/samples'
import { expect, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { beginSession, readSession } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import { storeTemplateForEditor, storeDraft, type Template } from '@/common/templates/template'
import {
  answerDialog,
  demo,
  expectLogged,
  openedAddresses,
  getTopmostDialogProps,
  signIn,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { TemplateEditorController } from './TemplateEditorController'
import type { Variable } from './variables'

function openEditor(template: Template, stored?: Template) {
  signIn('admin')
  setPageRequestSettings({ getSessionOptions: () => ({ query: getPageSessionQuery() }) })
  storeTemplateForEditor(template, stored)
  return startController(new TemplateEditorController())
}

function leaveNoRoomFor(text: string) {
  const store = localStorage
  const setItem = (key: string, value: string) => {
    if (value.includes(text)) throw new DOMException('full', 'QuotaExceededError')
    store.setItem(key, value)
  }
  const [getItem, removeItem] = [store.getItem.bind(store), store.removeItem.bind(store)]
  vi.stubGlobal('localStorage', { getItem, setItem, removeItem })
}

test('a shared template is saved whole under society 0 after a warning, and a refusal keeps the page open', async () => {
  const shared = { id: 101, customer_id: 0, name: 'Standard bill', body: 'Old', editable: false }
  const editor = await openEditor(shared)
  demo.setReply('PUT message/v1/template/:id', refusal('Not yours'))
  demo.setReply('GET message/v1/getdefaulttemplates', success([{ ...shared, name: 'Renamed meanwhile' }]))
  void editor.save('New')
  await answerDialog({})
  expect(demo.getRequests('PUT message/v1/template/:id')).toMatchObject([
    { query: { customer_id: '0' }, body: { ...shared, name: 'Renamed meanwhile', body: 'New' } },
  ])
  expect([getShownMessages(), openedAddresses]).toEqual([['error: Not yours'], []])
})

test("saving keeps a colleague's new type, and fails while the list of templates can't be loaded", async () => {
  const storedTemplate = getTemplates(demo.site).find(({ name }) => name === 'Electricity bill')!
  const editor = await openEditor({ ...storedTemplate, name: 'Power', editable: false }, { ...storedTemplate })
  storedTemplate.type = 'Email'
  expectLogged(/Not now/)
  const acceptAgain = demo.setReply('GET message/v1/templates', refusal('Not now'))
  await editor.save('New')
  expect([getShownMessages(), demo.getRequests('PUT message/v1/template/:id')]).toEqual([['error: Not now'], []])
  acceptAgain()
  await editor.save('New')
  expect(storedTemplate).toMatchObject({ name: 'Power', type: 'Email', body: 'New' })
})

test('a page saves nothing after a different user has signed in', async () => {
  const editor = await openEditor({ editable: true })
  expectLogged(/You can't save anything on this page/)
  beginSession({ ...readSession()!, id: 5, societyId: 7 as SiteId })
  await editor.save('New')
  expect([getShownMessages(), demo.getRequests('POST message/v1/template')]).toEqual([
    [`error: ${LANG.SESSION_REPLACED}`],
    [],
  ])
})

test('a draft is still there after a reload, but is not used for a different template', async () => {
  const editor = await openEditor({ id: 1, body: 'Stored' })
  for (let change = 1; change <= 6; change++) editor.onBodyChange(() => `Change ${change}`)
  expect(new TemplateEditorController().body).toBe('Change 5')
  storeDraft({ id: 2 }, 'From another window')
  expect(new TemplateEditorController().body).toBe('Stored')
})

test('a template is saved even if the browser has no space to store its draft', async () => {
  const storedTemplate = getTemplates(demo.site).find(({ name }) => name === 'Electricity bill')!
  const editor = await openEditor({ ...storedTemplate, editable: false })
  leaveNoRoomFor('A large photo')
  await editor.save('A large photo')
  expect(storedTemplate.body).toBe('A large photo')
})

test.each([
  ['with its changes', { id: 2, body: 'A large photo' }, undefined],
  ['as it is stored', { id: 2, body: 'Short' }, { id: 2, body: 'A large photo' }],
])(
  'a template that is too large %s shows an error, and the draft of another template is kept',
  async (_, template, stored) => {
    await openEditor({ id: 1, body: 'Stored' })
    storeDraft({ id: 1 }, 'Draft')
    leaveNoRoomFor('A large photo')
    expect(() => storeTemplateForEditor(template, stored)).toThrow('too large')
    expect(new TemplateEditorController().body).toBe('Draft')
  },
)

test('each kind of block offers its own variables', async () => {
  demo.setReply('GET main/getAllChargesName', { status: 'success', data: [{ id: 3, name: 'Water' }] })
  const editor = await openEditor({ editable: true })
  const getOfferedVariables = () => (getTopmostDialogProps()!.getVariables as () => Variable[])()
  expect(await editor.choosePlaceholder(undefined, 'Qr Code')).toBeUndefined()

  void editor.choosePlaceholder('drop-one', 'Variables')
  expect(getOfferedVariables()).toHaveLength(72)
  const choosing = editor.choosePlaceholder('drop-one-charge', 'Tariff Charges')
  await answerDialog(getOfferedVariables().find(({ label }) => label === 'Water -Total Tax')!.path)
  expect(await choosing).toBe('{{bill.bill[3].cur.ttax}}')
})
