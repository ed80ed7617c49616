import { refusal } from '@demo/core/route'
import { expect, onTestFinished, test } from 'vitest'
import { answerDialog, demo, startController, getShownMessages, useSettings } from '@/common/testing/harness'
import { addLayer } from '@/common/ui/dialogs/backStack'
import { signInOnSite } from '../api/testing/onSite'
import { loadSite } from '../frame/loadSite'
import { getLocationLabelText } from '../qr/labelText'
import type { PPMField } from '../records/form'
import type { Location } from '../records/location'
import { AddLocationController } from './AddLocationController'
import { LocationMultiViewController } from './LocationMultiViewController'
import { flattenEntries, createLocationTree } from './locationTree'
import { LocationViewController } from './LocationViewController'

async function openLocationList() {
  signInOnSite('admin')
  // The list starts before the site is loaded, as when it is the first screen of a page.
  const list = await startController(new LocationMultiViewController())
  await loadSite()
  const findLocation = (name: string) =>
    flattenEntries(list.pages.allRows).find(({ location }) => location.Name === name)?.location
  return {
    page: list,
    find: findLocation,
    getChoiceLabels: () => list.qrPrintList.locationChoices.map(({ label }) => label),
  }
}

test('each location stands in the tree once, also when the service lists it itself or parents form a ring', () => {
  const createLocation = (uuid: string, parent: string) => ({ uuid, parent }) as Location
  const [a, b, c] = [createLocation('a', 'c'), createLocation('b', 'a'), createLocation('c', 'b')]
  expect(createLocationTree([{ location: a }, { location: c }], [a, b, c])).toEqual([
    { location: a, children: [{ location: b, children: [] }] },
    { location: c, children: [] },
  ])
})

test('a search finds a location inside another', async () => {
  const { pages } = (await openLocationList()).page
  pages.search = 'EAST RAMP'
  expect(pages.rows.map(({ location }) => location.Name)).toEqual(['Basement'])
})

test('the add form needs a name, outlasts a refusal, and its location is listed and printable at once', async () => {
  const { page, getChoiceLabels } = await openLocationList()
  void page.addLocation()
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
  expect(page.pages.rows[0]).toMatchObject({ location: { Name: 'Gym' }, assets_count: 0 })
  expect(getChoiceLabels()).toContain('Gym')
})

test('list and labels follow what the viewer has stored or deleted', async () => {
  const { page, find, getChoiceLabels } = await openLocationList()
  const room = { ...find('Pump room')! }
  page.qrPrintList.add(room)
  const reopenPrintDialog = async () => {
    void page.printQr()
    await answerDialog()
    return page.qrPrintList.records.map(({ Name }) => Name)
  }
  void page.open(room)
  const viewer = await startController(
    new LocationViewController(room, { onSaved: page.onSaved, onDeleted: page.deleteLocation }),
  )

  const restoreReply = demo.setReply('PUT ppm/v3/location', refusal('No.'))
  await viewer.editor.save({ Name: 'Pump hall' })
  expect([viewer.location.Name, find('Pump hall')]).toEqual(['Pump hall', undefined])

  restoreReply()
  await viewer.editor.save({ Name: 'Pump hall' })
  expect(demo.getRequests('PUT ppm/v3/location')[1]!.body).toEqual({
    ...room,
    Name: 'Pump hall',
    site_id: room.site_uuid,
  })
  expect(find('Pump hall')).toBeDefined()
  expect(viewer.location.updated_at).toBe(demo.site.graph.getByName('LOCATION', 'Pump hall').updated_at)
  expect(getChoiceLabels()).toContain('Pump hall')
  expect(await reopenPrintDialog()).toEqual(['Pump hall'])

  void viewer.deleteLocation()
  await answerDialog({})
  expect([page.openRecord, find('Pump hall'), await reopenPrintDialog()]).toEqual([undefined, undefined, []])
  expect(getChoiceLabels()).not.toContain('Pump hall')
})

test('another location replaces a viewer in which something was typed only once that may be lost', async () => {
  const { page, find } = await openLocationList()
  const [tower, basement] = [find('Tower A')!, find('Basement')!]
  await page.open(tower)
  onTestFinished(addLayer(page.close, { hasChanges: () => true }).remove)
  for (const [answer, shown] of [
    [undefined, tower],
    [{}, basement],
  ] as const) {
    void page.open(basement)
    await answerDialog(answer)
    expect(page.openRecord).toEqual(shown)
  }
})

test('the print list takes a location twice, gives up the first, and is replaced by All', async () => {
  const { page, find } = await openLocationList()
  const { qrPrintList } = page
  for (const name of ['Tower A', 'Basement', 'Tower A']) {
    qrPrintList.chosenUuid = find(name)!.uuid
    qrPrintList.addChosenLocation()
  }
  qrPrintList.remove(qrPrintList.records[2]!)
  expect(qrPrintList.records.map(({ Name }) => Name)).toEqual(['Basement', 'Tower A'])
  qrPrintList.selectAllLocations()
  expect(qrPrintList.records).toHaveLength(qrPrintList.locationChoices.length)
})

test('a label is private or public', () => {
  useSettings({ PUBLIC_UI_URI: '../public/' })
  signInOnSite('admin')
  expect(getLocationLabelText({ uuid: 'u1' }, 'private')).toBe('LOCATION::u1')
  expect(getLocationLabelText({ uuid: 'u1' }, 'public')).toBe('../public/-/12=LC=u1')
})
