import { refusal } from '@demo/core/route'
import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, onTestFinished, test } from 'vitest'
import { answerDialog, demo, startController, getShownMessages, useSettings } from '@/common/testing/harness'
import { addOpenView } from '@/common/ui/dialogs/backStack'
import { signInOnSite } from '../api/testing/signInOnSite'
import { loadLocations, loadSite } from '../frame/loadSite'
import { getLocationLabelText } from '../qr/labelText'
import type { PPMField } from '../records/form'
import type { Location } from '../records/location'
import { AddLocationController } from './AddLocationController'
import { LocationMultiViewController } from './LocationMultiViewController'
import { flattenEntries, createLocationTree } from './locationTree'
import { LocationViewController } from './LocationViewController'

async function openLocationList() {
  signInOnSite('admin')
  // The list starts before the site's data is loaded, like the first screen of a page.
  const list = await startController(new LocationMultiViewController())
  await loadSite()
  const findLocation = (name: string) =>
    flattenEntries(list.pages.allRows).find(({ location }) => location.Name === name)?.location
  return {
    list,
    findLocation,
    getChoiceLabels: () => list.qrPrintList.locationChoices.map(({ label }) => label),
  }
}

test('each location is in the tree only once, even if the service lists a nested one or parents form a circle', () => {
  const createLocation = (uuid: string, parent: string) => ({ uuid, parent }) as Location
  const [a, b, c] = [createLocation('a', 'c'), createLocation('b', 'a'), createLocation('c', 'b')]
  expect(createLocationTree([{ location: a }, { location: c }], [a, b, c])).toEqual([
    { location: a, children: [{ location: b, children: [] }] },
    { location: c, children: [] },
  ])
})

test('in a list of locations, only equal names get the surrounding locations or the address as a detail', async () => {
  signInOnSite('admin')
  const { graph } = demo.site
  const addLocation = (Name: string, parent: string) => graph.add('LOCATION', LAKEVIEW_UUID, { Name, parent }).uuid
  for (const tower of ['Tower A', 'Tower B'])
    addLocation('Lobby', addLocation('Ground floor', graph.getByName('LOCATION', tower).uuid))
  for (const Address of ['North gate', 'South gate']) graph.add('LOCATION', LAKEVIEW_UUID, { Name: 'Store', Address })
  await loadLocations()
  const labels = new AddLocationController().parentChoices.map(({ label }) => label)
  expect(labels.filter((label) => /Lobby|Pump|Store/.test(label))).toEqual([
    'Pump room',
    'Lobby · Tower A · Ground floor',
    'Lobby · Tower B · Ground floor',
    'Store · North gate',
    'Store · South gate',
  ])
})

test('a search finds a location inside another', async () => {
  const { pages } = (await openLocationList()).list
  pages.search = 'EAST RAMP'
  expect(pages.rows.map(({ location }) => location.Name)).toEqual(['Basement'])
})

test('the form for a new location requires a name, stays open after a refusal, and lists the accepted location at once', async () => {
  const { list, getChoiceLabels } = await openLocationList()
  void list.addLocation()
  const form = await startController(new AddLocationController())
  expect(await form.onSubmitData()).toBeUndefined()
  expect(getShownMessages()).toEqual(['warning: Fill these fields: Name'])

  form.onBlur('Name', 'Gym')
  form.attachField({ name: 'Floor Area' } as PPMField)
  form.detachField({ name: 'Floor Area' } as PPMField)
  const restoreReply = demo.setReply('POST ppm/v3/location', refusal('No.'))
  expect(await form.onSubmitData()).toBeUndefined()
  restoreReply()
  await answerDialog(await form.onSubmitData())

  const site_id = demo.site.graph.getByName('LOCATION', 'Basement').site_uuid
  const body = { Name: 'Gym', Address: '', parent: '', 'Floor Area': null, site_id, created_by: 1 }
  expect(demo.getBodies('POST ppm/v3/location')).toEqual([body, body])
  expect(list.pages.rows[0]).toMatchObject({ location: { Name: 'Gym' }, assets_count: 0 })
  expect(getChoiceLabels()).toContain('Gym')
})

test('after a save or deletion in the viewer, the list and the print list are updated', async () => {
  const { list, findLocation, getChoiceLabels } = await openLocationList()
  const room = { ...findLocation('Pump room')! }
  list.qrPrintList.add(room)
  const reopenPrintDialog = async () => {
    void list.openPrintDialog()
    await answerDialog()
    return list.qrPrintList.recordsToPrint.map(({ Name }) => Name)
  }
  void list.open(room)
  const viewer = await startController(
    new LocationViewController(room, { onSaved: list.updateListedRecord, onDeleted: list.deleteLocation }),
  )

  const restoreReply = demo.setReply('PUT ppm/v3/location', refusal('No.'))
  await viewer.editor.save({ Name: 'Pump hall' })
  expect([viewer.location.Name, findLocation('Pump hall')]).toEqual(['Pump hall', undefined])

  restoreReply()
  await viewer.editor.save({ Name: 'Pump hall' })
  expect(demo.getRequests('PUT ppm/v3/location')[1]!.body).toEqual({
    ...room,
    Name: 'Pump hall',
    site_id: room.site_uuid,
  })
  expect(findLocation('Pump hall')).toBeDefined()
  expect(viewer.location.updated_at).toBe(demo.site.graph.getByName('LOCATION', 'Pump hall').updated_at)
  expect(getChoiceLabels()).toContain('Pump hall')
  expect(await reopenPrintDialog()).toEqual(['Pump hall'])

  void viewer.deleteLocation()
  await answerDialog({})
  expect([list.openRecord, findLocation('Pump hall'), await reopenPrintDialog()]).toEqual([undefined, undefined, []])
  expect(getChoiceLabels()).not.toContain('Pump hall')
})

test('if the viewer has unsaved changes, another location opens only after the person has confirmed it', async () => {
  const { list, findLocation } = await openLocationList()
  const [tower, basement] = [findLocation('Tower A')!, findLocation('Basement')!]
  await list.open(tower)
  onTestFinished(addOpenView(list.close, { hasChanges: () => true }).remove)
  for (const [answer, shown] of [
    [undefined, tower],
    [{}, basement],
  ] as const) {
    void list.open(basement)
    await answerDialog(answer)
    expect(list.openRecord).toEqual(shown)
  }
})

test('the print list may contain a location twice, removing one keeps the other, and "All" replaces the list', async () => {
  const { list, findLocation } = await openLocationList()
  const { qrPrintList } = list
  for (const name of ['Tower A', 'Basement', 'Tower A']) {
    qrPrintList.chosenUuid = findLocation(name)!.uuid
    qrPrintList.addChosenLocation()
  }
  qrPrintList.remove(qrPrintList.recordsToPrint[2]!)
  expect(qrPrintList.recordsToPrint.map(({ Name }) => Name)).toEqual(['Basement', 'Tower A'])
  qrPrintList.selectAllLocations()
  expect(qrPrintList.recordsToPrint).toHaveLength(qrPrintList.locationChoices.length)
})

test('the text of a label depends on whether it is private or public', () => {
  useSettings({ PUBLIC_UI_URI: '../public/' })
  signInOnSite('admin')
  expect(getLocationLabelText({ uuid: 'u1' }, 'private')).toBe('LOCATION::u1')
  expect(getLocationLabelText({ uuid: 'u1' }, 'public')).toBe('../public/-/12=LC=u1')
})
