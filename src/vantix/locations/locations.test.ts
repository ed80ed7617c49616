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
import { everyEntry, locationTree } from './locationTree'
import { LocationViewController } from './LocationViewController'

async function openList() {
  signInOnSite('admin')
  // The list starts before the site is loaded, as when it is the first screen of a page.
  const page = await startController(new LocationMultiViewController())
  await loadSite()
  const find = (name: string) => everyEntry(page.pages.allRows).find(({ location }) => location.Name === name)?.location
  return { page, find, offered: () => page.labels.choices.map(({ label }) => label) }
}

test('each location stands in the tree once, also when the service lists it itself or parents form a ring', () => {
  const place = (uuid: string, parent: string) => ({ uuid, parent }) as Location
  const [a, b, c] = [place('a', 'c'), place('b', 'a'), place('c', 'b')]
  expect(locationTree([{ location: a }, { location: c }], [a, b, c])).toEqual([
    { location: a, within: [{ location: b, within: [] }] },
    { location: c, within: [] },
  ])
})

test('a search finds a location inside another', async () => {
  const { pages } = (await openList()).page
  pages.search = 'EAST RAMP'
  expect(pages.rows.map(({ location }) => location.Name)).toEqual(['Basement'])
})

test('the add form needs a name, outlasts a refusal, and its location is listed and printable at once', async () => {
  const { page, offered } = await openList()
  void page.add()
  const form = await startController(new AddLocationController())
  expect(await form.onSubmitData()).toBeUndefined()
  expect(getShownMessages()).toEqual(['warning: Fill these fields: Name'])

  form.onBlur('Name', 'Gym')
  form.attachField({ name: 'Floor Area' } as PPMField)
  form.detachField({ name: 'Floor Area' } as PPMField)
  const mend = demo.setReply('POST ppm/v3/location', refusal('No.'))
  expect(await form.onSubmitData()).toBeUndefined()
  mend()
  await answerDialog(await form.onSubmitData())

  const site_id = demo.site.graph.getByName('LOCATION', 'Basement').site_uuid
  const body = { Name: 'Gym', Address: '', parent: '', 'Floor Area': null, site_id, created_by: 1 }
  expect(demo.getBodies('POST ppm/v3/location')).toEqual([body, body])
  expect(page.pages.rows[0]).toMatchObject({ location: { Name: 'Gym' }, assets_count: 0 })
  expect(offered()).toContain('Gym')
})

test('list and labels follow what the viewer has stored or deleted', async () => {
  const { page, find, offered } = await openList()
  const room = { ...find('Pump room')! }
  page.labels.add(room)
  const printed = async () => {
    void page.printQr()
    await answerDialog()
    return page.labels.records.map(({ Name }) => Name)
  }
  void page.open(room)
  const viewer = await startController(new LocationViewController(room, { saved: page.onSaved, deleted: page.deleteLocation }))

  const mend = demo.setReply('PUT ppm/v3/location', refusal('No.'))
  await viewer.editor.save({ Name: 'Pump hall' })
  expect([viewer.location.Name, find('Pump hall')]).toEqual(['Pump hall', undefined])

  mend()
  await viewer.editor.save({ Name: 'Pump hall' })
  expect(demo.getRequests('PUT ppm/v3/location')[1]!.body).toEqual({ ...room, Name: 'Pump hall', site_id: room.site_uuid })
  expect(find('Pump hall')).toBeDefined()
  expect(viewer.location.updated_at).toBe(demo.site.graph.getByName('LOCATION', 'Pump hall').updated_at)
  expect(offered()).toContain('Pump hall')
  expect(await printed()).toEqual(['Pump hall'])

  void viewer.deleteLocation()
  await answerDialog({})
  expect([page.openRecord, find('Pump hall'), await printed()]).toEqual([undefined, undefined, []])
  expect(offered()).not.toContain('Pump hall')
})

test('another location replaces a viewer in which something was typed only once that may be lost', async () => {
  const { page, find } = await openList()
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
  const { page, find } = await openList()
  const { labels } = page
  for (const name of ['Tower A', 'Basement', 'Tower A']) {
    labels.chosen = find(name)!.uuid
    labels.addChosen()
  }
  labels.remove(labels.records[2]!)
  expect(labels.records.map(({ Name }) => Name)).toEqual(['Basement', 'Tower A'])
  labels.takeAll()
  expect(labels.records).toHaveLength(labels.choices.length)
})

test('a label is private or public', () => {
  useSettings({ PUBLIC_UI_URI: '../public/' })
  signInOnSite('admin')
  expect(getLocationLabelText({ uuid: 'u1' }, 'private')).toBe('LOCATION::u1')
  expect(getLocationLabelText({ uuid: 'u1' }, 'public')).toBe('../public/-/12=LC=u1')
})
