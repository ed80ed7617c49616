import { httpError, refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { LANG } from '@/common/language/texts'
import { answerDialog, demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { openShell } from '../testing/openScreen'
import { ContactsController } from './ContactsController'

const getSentBodies = (call: string) => demo.requests.filter(({ path }) => path.endsWith(call)).map(({ body }) => body)

async function openContacts(setting: object) {
  await openShell()
  const listed = [7, 3].map((id) => ({ id, user_id: 9, mobile: `981110000${id}` }))
  demo.setReply('GET main/:society/:user/getnotifycontact', success(listed))
  demo.setReply('GET main/:society/:user/getnotifysetting', setting)
  return startController(new ContactsController(9))
}

test.each([
  [success('{"COMP":[99],"BILL":["7",3]}'), ['{"COMP":["0"],"BILL":[3,7]}']],
  [success({ COMP: ['0', '7'] }), ['{"COMP":[7],"BILL":[]}']],
  [refusal('None.'), []],
])('the setting %j is saved as %j', async (setting, saved) => {
  await (await openContacts(setting)).updateServiceSetting()
  expect(getSentBodies('editnotifysetting').map(({ data }) => data)).toEqual(saved)
})

test('a new subscription is added to those that somebody else has changed meanwhile', async () => {
  const contacts = await openContacts(success({ BILL: [7] }))
  contacts.toggleSubscription('BILL', contacts.commNotifyContact[1]!)
  demo.setReply('GET main/:society/:user/getnotifysetting', success({ COMP: ['7'] }))
  await contacts.updateServiceSetting()
  expect(getSentBodies('editnotifysetting').map(({ data }) => data)).toEqual(['{"COMP":[7],"BILL":[3]}'])
})

test('subscriptions that somebody else has removed are not saved again, and a message says that they have changed', async () => {
  expectLogged(/changed/)
  const contacts = await openContacts(success({ BILL: [7] }))
  contacts.toggleSubscription('BILL', contacts.commNotifyContact[1]!)
  demo.setReply('GET main/:society/:user/getnotifysetting', success({ COMP: ['0'], BILL: [] }))
  await contacts.updateServiceSetting()
  expect([getSentBodies('editnotifysetting'), getShownMessages()]).toEqual([[], [`error: ${LANG.RECORD_HAS_CHANGED}`]])
})

test("if the setting could not be loaded, it can't be saved", async () => {
  expectLogged(/getnotifysetting/)
  const contacts = await openContacts(httpError(500))
  contacts.toggleSubscription('BILL', contacts.commNotifyContact[0]!)
  await contacts.updateServiceSetting()
  expect(getSentBodies('editnotifysetting')).toEqual([])
})

test('unsaved subscriptions stay when another contact is deleted, and going back asks before discarding them', async () => {
  const contacts = await openContacts(success({ BILL: [7] }))
  const [first, second] = contacts.commNotifyContact
  contacts.toggleSubscription('BILL', second!)
  void contacts.deleteSecContact(first!)
  await answerDialog({})
  expect(contacts.subscriptions.BILL).toEqual([7, 3])
  closeDialogs()
  closeTopmostView()
  await answerDialog({})
  expect([contacts.subscriptions.BILL, hasUnsavedChanges()]).toEqual([[7], false])
})

test('the only subscribed contact can be deleted, and then another one can be subscribed', async () => {
  await openShell()
  const contacts = await startController(new ContactsController(4))
  const [ticked, other] = contacts.commNotifyContact
  void contacts.deleteSecContact(ticked!)
  await answerDialog({})
  contacts.toggleSubscription('BILL', other!)
  await contacts.updateServiceSetting()
  expect(getSentBodies('editnotifysetting').map(({ data }) => data)).toEqual([`{"COMP":["0"],"BILL":[${other!.id}]}`])
})

test('a changed contact is sent without its user id in the data, and a contact is deleted by its number', async () => {
  const contacts = await openContacts(refusal('None.'))
  const contact = contacts.commNotifyContact[0]!
  void contacts.deleteSecContact(contact)
  await answerDialog({})
  void contacts.editContacts(contact)
  await answerDialog({ mobile: '9811100008', email: '' })
  expect(getSentBodies('deletenotifycontact')).toEqual([{ contact: '9811100007', user_id: 9 }])
  expect(getSentBodies('editnotifycontact')).toEqual([{ user_id: 9, data: { id: 7, mobile: '9811100008', email: '' } }])
})

test("changing a contact's name keeps the number that a colleague has changed", async () => {
  const contacts = await openContacts(refusal('None.'))
  const contact = contacts.commNotifyContact[0]!
  void contacts.editContacts(contact)
  demo.setReply('GET main/:society/:user/getnotifycontact', success([{ ...contact, mobile: '9811100009' }]))
  await answerDialog({ name: 'Uma Nair', mobile: contact.mobile, email: '' })
  expect(getSentBodies('editnotifycontact')).toMatchObject([
    { data: { id: 7, name: 'Uma Nair', mobile: '9811100009' } },
  ])
})
