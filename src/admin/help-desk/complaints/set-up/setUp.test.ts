import { natures as storedNatures } from '@demo/complaints/setUp'
import { refusal } from '@demo/core/route'
import { beforeEach, expect, test, vi } from 'vitest'
import { natures } from '@/admin/services/deskLookUps'
import { openShell } from '@/admin/testing/openScreen'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { getAreaClusters } from '../areaClusters'
import { AreasController } from './AreasController'
import { NaturesController } from './NaturesController'

const getWrites = () => demo.requests.filter(({ method }) => method === 'POST')

beforeEach(async () => void (await openShell()))

test('an unhandled nature needs a message; after the save, the complaint screens and the staff form know it', async () => {
  const changed = vi.fn()
  const setUp = await startController(new NaturesController(changed))
  await natures.load()
  const form = { complaint_category: 'Pests', staff_type: 'Gardener', unhandled: true }

  void setUp.addComplaintCatg()
  await answerDialog({ ...form, remarks: '' })
  expect([getShownMessages(), getWrites()]).toEqual([['warning: Please Write Message to customer'], []])

  await answerDialog({ ...form, remarks: 'Call the city.' })
  expect(setUp.complaintStaffType.rows).toContainEqual(expect.objectContaining({ ...form, unhandled: 1 }))
  expect(natures.choices.map(({ label }) => label)).toContain('Pests')
  expect(changed).toHaveBeenCalledOnce()
})

test("an update of a nature contains the id and the name of the staff type, and keeps a colleague's changes", async () => {
  const setUp = await startController(new NaturesController(vi.fn()))
  void setUp.updateComplaintCatg(setUp.complaintStaffType.rows[0]!)
  await waitUntilSettled()
  const stored = storedNatures(demo.site)[0]!
  stored.remarks = 'We come within a day.'
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), staff_type_id: 3 })
  expect(stored).toMatchObject({ staff_type_id: 3, staff_type: 'Carpenter', remarks: 'We come within a day.' })
})

test('a new area is added to the list of its type, and a common area is saved with its clusters', async () => {
  const areas = await startController(new AreasController(vi.fn()))
  void areas.openAreaDialog('commonarea')
  await answerDialog({ name: 'Roof', clusters: ['A'] })
  void areas.openAreaDialog('customarea')
  await answerDialog({ name: 'Loft', clusters: [] })

  expect(getAreaClusters(areas.commonArea.rows.find(({ name }) => name === 'Roof'))).toEqual(['A'])
  expect(areas.customArea.rows.map(({ name }) => name)).toContain('Loft')
})

test('several areas are connected with a unit in one request, and the form stays open if it is refused', async () => {
  const areas = await startController(new AreasController(vi.fn()))
  expect(
    areas.unitChoices.filter(({ label }) => !label),
    'staff, who have no unit',
  ).toEqual([])

  demo.setReply('POST main/associateCustomConstant', refusal('Taken'))
  void areas.associateCustomArea()
  await answerDialog({ user_id: 4, custom_area_id: [] })
  await answerDialog({ user_id: 4, custom_area_id: [142, 141] })

  const custom_array = [142, 141].map((custom_area_id) => ({ user_id: 4, custom_area_id }))
  expect(getWrites().map(({ body }) => body)).toEqual([{ custom_array }])
  expect(getShownMessages()).toContain('error: Taken')
  expect(dialogs[0]?.props).toHaveProperty('fields')
})
