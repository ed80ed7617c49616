import { refusal, success } from '@demo/core/route'
import { templatesOf } from '@demo/templates/samples'
import { expect, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { getOwnSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { beginSession, readSession } from '@/common/session/session'
import type { SiteId } from '@/common/session/sessionRecord'
import { storeForEditor, storeDraft, type Template } from '@/common/templates/template'
import {
  answerDialog,
  demo,
  expectLogged,
  openedAddresses,
  getTopmostDialogProps,
  signIn,
  started,
  told,
} from '@/common/testing/harness'
import { TemplateEditorController } from './TemplateEditorController'
import type { Variable } from './variables'

function open(template: Template, stored?: Template) {
  signIn('admin')
  setPageRequestSettings({ getSessionParameters: () => ({ query: getOwnSessionQuery() }) })
  storeForEditor(template, stored)
  return started(new TemplateEditorController())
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

test('a shared template is saved whole under its own society after a warning, and a refusal keeps the page', async () => {
  const shared = { id: 101, customer_id: 0, name: 'Standard bill', body: 'Old', editable: false }
  const page = await open(shared)
  demo.on('PUT message/v1/template/:id', refusal('Not yours'))
  demo.on('GET message/v1/getdefaulttemplates', success([{ ...shared, name: 'Renamed meanwhile' }]))
  void page.save('New')
  await answerDialog({})
  expect(demo.sent('PUT message/v1/template/:id')).toMatchObject([
    { query: { customer_id: '0' }, body: { ...shared, name: 'Renamed meanwhile', body: 'New' } },
  ])
  expect([told(), openedAddresses]).toEqual([['error: Not yours'], []])
})

test("saving keeps a colleague's new type and what was typed before the hand-over, and waits for the list", async () => {
  const held = templatesOf(demo.site).find(({ name }) => name === 'Electricity bill')!
  const page = await open({ ...held, name: 'Power', editable: false }, { ...held })
  held.type = 'Email'
  expectLogged(/Not now/)
  const mend = demo.on('GET message/v1/templates', refusal('Not now'))
  await page.save('New')
  expect([told(), demo.sent('PUT message/v1/template/:id')]).toEqual([['error: Not now'], []])
  mend()
  await page.save('New')
  expect(held).toMatchObject({ name: 'Power', type: 'Email', body: 'New' })
})

test('a page that is still open when somebody else signs in saves nothing in their name', async () => {
  const page = await open({ editable: true })
  expectLogged(/This page sends nothing/)
  beginSession({ ...readSession()!, id: 5, societyId: 7 as SiteId })
  await page.save('New')
  expect([told(), demo.sent('POST message/v1/template')]).toEqual([[`error: ${LANG.SESSION_REPLACED}`], []])
})

test("a draft outlives a reload, but is never another template's", async () => {
  const page = await open({ id: 1, body: 'Stored' })
  for (let change = 1; change <= 6; change++) page.onBodyChange(() => `Change ${change}`)
  expect(new TemplateEditorController().body).toBe('Change 5')
  storeDraft({ id: 2 }, 'From another window')
  expect(new TemplateEditorController().body).toBe('Stored')
})

test('a body for whose draft the browser has no room is saved all the same', async () => {
  const held = templatesOf(demo.site).find(({ name }) => name === 'Electricity bill')!
  const page = await open({ ...held, editable: false })
  leaveNoRoomFor('A large photo')
  await page.save('A large photo')
  expect(held.body).toBe('A large photo')
})

test("a template that is too large for the editor says so, and leaves another's draft alone", async () => {
  await open({ id: 1, body: 'Stored' })
  storeDraft({ id: 1 }, 'Draft')
  leaveNoRoomFor('A large photo')
  expect(() => storeForEditor({ id: 2, body: 'A large photo' })).toThrow('too large')
  expect(new TemplateEditorController().body).toBe('Draft')
})

test('each kind of block offers its own variables', async () => {
  demo.on('GET main/getAllChargesName', { status: 'success', data: [{ id: 3, name: 'Water' }] })
  const page = await open({ editable: true })
  const offered = () => (getTopmostDialogProps()!.list as () => Variable[])()
  expect(await page.chooseVariable(undefined, 'Qr Code')).toBeUndefined()

  void page.chooseVariable('drop-one', 'Variables')
  expect(offered()).toHaveLength(72)
  const choosing = page.chooseVariable('drop-one-charge', 'Tariff Charges')
  await answerDialog(offered().find(({ label }) => label === 'Water -Total Tax')!.path)
  expect(await choosing).toBe('{{bill.bill[3].cur.ttax}}')
})
