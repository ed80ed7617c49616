import { textReply, refusal, success } from '@demo/core/route'
import { describe, expect, test } from 'vitest'
import { visitorService } from '@/admin/services/visitorService'
import { openScreen } from '@/admin/testing/openScreen'
import { LANG } from '@/common/language/texts'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { AcceptRejectStaffController } from './awaiting/AcceptRejectStaffController'
import { CreatePassController } from './passes/CreatePassController'
import type { PassForm } from './passes/pass'
import { VisitorController } from './settings/VisitorController'

const getSentBodies = (name: string) =>
  demo.requests.filter(({ path }) => path.endsWith(`/${name}`)).map(({ body }) => body)
const openPasses = () => openScreen(CreatePassController, { as: 'resident' })

async function fillInPass(
  { editor }: CreatePassController,
  { mobile = '9000000001', ...otherFields }: Partial<PassForm> = {},
) {
  editor.updateForm({ ...editor.form, mobile })
  await waitUntilSettled()
  editor.updateForm({ ...editor.form, name: 'Uma Nair', date: '2031-03-07', time: '18:05', ...otherFields })
}

describe('passes', () => {
  test('a recurring pass is sent once, with its days in order and the invitation', async () => {
    const screen = await openPasses()
    await fillInPass(screen, { isRecurring: true, days: [6, 0] })
    await Promise.all([screen.createPass(), screen.createPass()])
    const message =
      'Dear Uma Nair,You have been invited by Anita Desai at Lakeview Residency [Flat number : A-101] on Date: 2031-03-07 and Time: 18:05 '
    const dataSms = { _flat_: 'A-101', _location_: '' }
    expect(getSentBodies('createpass')).toMatchObject([
      { date_time: '2031-03-07 18:05:00', valid_days: '["0","6"]', status: 0, message, dataSms },
    ])
    expect(screen.passes.value![0]!.name).toBe('Uma Nair')
  })

  test('only a typed name must consist of letters', async () => {
    const screen = await openPasses()
    const visitor = { name: "Mary D'Souza", mobile: '9811100001' }
    demo.setReply('POST visitor/v1/society/:site/search', success([visitor]))
    await fillInPass(screen, { ...visitor, name: 'Mary-Ann' })
    await screen.createPass()
    expect(getSentBodies('createpass')).toEqual([])
    await fillInPass(screen, visitor)
    await screen.createPass()
    expect(getSentBodies('createpass')).toMatchObject([visitor])
  })

  test('a stored pass keeps its own id when it gets the number of a known visitor', async () => {
    const screen = await openPasses()
    await screen.load('Pass')
    screen.editPass(screen.passes.value![0])
    expect(screen.editor.form).toMatchObject({ time: '16:00', days: [1, 5] })
    screen.editor.updateForm({ ...screen.editor.form, mobile: '9811100001' })
    await waitUntilSettled()
    await screen.createPass()
    expect(getSentBodies('editpass')).toMatchObject([{ id: 2, name: 'Sunil Rao', valid_days: '["1","5"]' }])
  })

  test('changing the name keeps the time that somebody else in the household has changed', async () => {
    const screen = await openPasses()
    await screen.load('Pass')
    const pass = screen.passes.value![0]!
    screen.editPass(pass)
    screen.editor.updateForm({ ...screen.editor.form, name: 'Uma Nair' })
    await visitorService.post('editpass', { ...pass, date_time: '2031-03-07 20:15:00' })
    const answer = demo.holdReplies('POST visitor/v1/society/:site/searchPass')
    const saved = screen.createPass()
    await expect.poll(() => getSentBodies('searchPass')).toHaveLength(2)
    // The person may open a different pass before the reply arrives.
    screen.editPass(screen.passes.value![1])
    answer()
    await saved
    expect(getSentBodies('editpass').at(-1)).toMatchObject({ name: 'Uma Nair', date_time: '2031-03-07 20:15:00' })
  })

  test('an unknown number removes the name and address that were filled in, but not what was typed', async () => {
    const { editor } = await openPasses()
    const knownNumber = '9811100001'
    const enterAndGetNameAndAddress = async (form: Partial<PassForm>) => {
      editor.updateForm({ ...editor.form, ...form })
      await waitUntilSettled()
      return [editor.form.name, editor.form.address]
    }
    expect(await enterAndGetNameAndAddress({ mobile: knownNumber })).toEqual(['Sunil Rao', '14 Hill Road, Pune'])
    expect(await enterAndGetNameAndAddress({ address: 'Koramangala' })).toEqual(['Sunil Rao', 'Koramangala'])
    expect(await enterAndGetNameAndAddress({ mobile: '9000000001' })).toEqual(['', 'Koramangala'])
    expect(await enterAndGetNameAndAddress({ name: 'Uma Nair' })).toEqual(['Uma Nair', 'Koramangala'])
    expect(await enterAndGetNameAndAddress({ mobile: '9000000002' })).toEqual(['Uma Nair', 'Koramangala'])
    // For a blocked visitor, the person must type a name.
    expect(await enterAndGetNameAndAddress({ mobile: '9811100009' })).toEqual(['', ''])
  })

  test('a blocked number shows a warning, and can be invited under a new name', async () => {
    const screen = await openPasses()
    await fillInPass(screen, { mobile: '9811100009' })
    expect(getShownMessages()).toEqual(['warning: Visitor Prakash Jain - 9811100009 is Blocked'])
    await screen.createPass()
    expect(getSentBodies('createpass')).toMatchObject([{ name: 'Uma Nair', block: 0 }])
  })

  test.each([
    [textReply('204'), '204'],
    [refusal('No such member'), null],
    [[], null],
  ])("a family member's unit number is used only if the reply is a text: %#", async (reply, unit) => {
    const screen = await openPasses()
    screen.shell.session.update({ flat_no: null })
    demo.setReply('GET main/familyFlatNoById/:id', reply)
    await fillInPass(screen)
    await screen.createPass()
    expect(screen.loggedinUser.flat_no).toBe(unit)
    expect(getSentBodies('createpass').map(({ dataSms }) => dataSms._flat_)).toEqual(unit ? [unit] : [])
  })

  test('passes are also found in `data.visits`', async () => {
    const screen = await openPasses()
    demo.setReply('POST visitor/v1/society/:site/searchPass', success({ visits: [{ id: 7, name: 'Uma Nair' }] }))
    await screen.load('Pass')
    expect(screen.passes.value).toMatchObject([{ id: 7 }])
  })

  test('if the service refuses a cancellation, its message is shown as an error', async () => {
    const screen = await openPasses()
    demo.setReply('POST visitor/v1/cancelpass', refusal('Already used'))
    void screen.openConfirm({ id: 1 })
    await answerDialog({})
    expect(getShownMessages()).toEqual(['error: Already used'])
  })

  test('a search text must have 4 to 10 characters', async () => {
    const screen = await openPasses()
    for (screen.inputData of ['May', 'Maya', '9811100002', '98111000022']) await screen.searchItems()
    expect(getSentBodies('getVisitsForResident').map(({ input }) => input)).toEqual(['', 'Maya', '9811100002'])
  })
})

test('a waiting visit is answered only once, and then leaves the list', async () => {
  const { actions, visitor } = await openScreen(AcceptRejectStaffController, { as: 'resident' })
  await Promise.all([actions.accept({ id: 1 }), actions.reject({ id: 1 })])
  await waitUntilSettled()
  expect(getSentBodies('allowVisit')).toEqual([{ allow: 1, visitId: 1 }])
  expect(getShownMessages()).toEqual(['success: Accepted Successfully !'])
  expect(visitor.value!.map(({ id }) => id)).toEqual([2])
})

test("a visit that somebody else in the household has allowed can't be rejected from an outdated list", async () => {
  expectLogged(/no longer in the list/)
  const { actions, visitor } = await openScreen(AcceptRejectStaffController, { as: 'resident' })
  await visitorService.post('allowVisit', { allow: 1, visitId: 1 })
  await waitUntilSettled(await actions.reject({ id: 1 }))
  expect([getSentBodies('allowVisit').length, getShownMessages()]).toEqual([1, [`error: ${LANG.RECORD_HAS_GONE}`]])
  expect(visitor.value!.map(({ id }) => id)).toEqual([2])
})

describe('settings', () => {
  test('a save keeps the attachment, the fields that are not shown and a colleague’s change, and clears a disabled integration', async () => {
    const gate = await openScreen(VisitorController)
    const { file_attachment } = gate.feature.value!
    demo.setReply('GET visitor/v1/society/:site/getsetting', success({ ...gate.feature.value, send_otp: 0 }))
    gate.updateForm({ ...gate.feature.value, set_message: '' })
    void gate.onChangeBiomaxIntegration(false)
    await answerDialog({})
    await gate.saveFeature()
    const set_message = 'We Welcome For your Visit'
    expect(getSentBodies('setsetting')).toMatchObject([
      { file_attachment, set_message, send_otp: 0, biomax_api_key: '' },
    ])
  })

  test('settings can be saved if the service has none yet, but not if they could not be loaded', async () => {
    expectLogged(/Not now/)
    demo.setReply('GET visitor/v1/society/:site/getsetting', refusal('No settings found !'))
    const gate = await openScreen(VisitorController)
    gate.updateForm({ set_message: 'Welcome' })
    demo.setReply('GET visitor/v1/society/:site/getsetting', refusal('Not now.'))
    await gate.saveFeature()
    expect(getSentBodies('setsetting')).toEqual([])
    demo.setReply('GET visitor/v1/society/:site/getsetting', refusal('No settings found !'))
    await gate.saveFeature()
    expect(getSentBodies('setsetting')).toMatchObject([{ set_message: 'Welcome' }])
  })

  test('the free places must be between 0 and the total, and unsaved numbers are not discarded without a question', async () => {
    const gate = await openScreen(VisitorController)
    const unsaved = []
    for (const left of [-1, 0, 9, 10, undefined]) {
      gate.parking = { total: 9, left }
      await gate.updateSocietyParkingDetails()
      if (hasUnsavedChanges()) unsaved.push(left)
    }
    expect(getSentBodies('societyparking').map(({ left }) => left)).toEqual([0, 9])
    expect(unsaved).toEqual([-1, 10, undefined])
  })

  test('the person must confirm an unchanged number of free places, because the gate may have changed it', async () => {
    const gate = await openScreen(VisitorController)
    gate.parking = { total: 9, left: 4 }
    await gate.updateSocietyParkingDetails()
    gate.parking = { total: 12, left: 4 }
    void gate.updateSocietyParkingDetails()
    await answerDialog()
    expect(getSentBodies('societyparking').map(({ total }) => total)).toEqual([9])
  })
})
