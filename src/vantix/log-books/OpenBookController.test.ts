/*
 * Exercises an opened log book against the demo site: attaching it, saving its settings,
 * exchanging a meter and coping with a configuration that can't be loaded. Each test opens a book
 * by name through `openBook`, drives the controller's methods and then compares the view, the
 * recorded requests and the shown messages. Replies are replaced in the middle of a test to
 * imitate a refusal or a reading that someone else has added.
 */
import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { LogViewerController } from './LogViewerController'
import type { MeterChange } from './meterRecords'
import { OpenBookController } from './OpenBookController'

const UNIT = 'meter/v1/society/:site/unit/:unit/:kind'

/**
 * Goes through the viewer, so that `changes` collects each update of the object that the viewer
 * reports. It stays empty for a book that is already attached.
 */
async function openBook(name: string) {
  await openSiteAs('admin')
  const object = demo.site.graph.getByName('ASSET', 'Diesel generator')
  const changes: unknown[] = []
  const viewer = await startController(
    new LogViewerController({ formData: object, updateObject: (one) => changes.push(one) }),
  )
  viewer.attachAndOpenBook(viewer.books.value!.find((book) => book.name === name)!)
  return { book: await startController(new OpenBookController({ form: viewer.chosenBook!, object })), changes }
}

test('a newly chosen log book is attached and shows its settings first, which stay open if the save is refused', async () => {
  const { book, changes } = await openBook('Water meter')
  expect([book.view, changes]).toEqual(['config', [{ _log_forms: [901, 902, 903] }]])
  await book.saveMeterConfig({ unit_no: 'A/1', reading_type: 'water' })
  expect(book.view).toBe('view')
  // The slash in the unit must be encoded, otherwise `A/1` would become two segments of the path.
  // The request also proves that the entries are reloaded for the new unit.
  expect(demo.getRequests(`GET ${UNIT}/reading`).at(-1)?.path).toContain('/A%2F1/')

  book.view = 'config'
  // This reply reports success but has no data, so it doesn't count as saved.
  demo.setReply(`POST ${UNIT}/config`, () => ({ status: 'success' }))
  await book.saveMeterConfig({ unit_no: 'B-101' })
  expect([book.view, getShownMessages().at(-1)]).toEqual(['config', 'error: Configurations not saved, try again'])
})

test('a meter exchange uses the newest reading, and the next save of the settings keeps its start values', async () => {
  const { book, changes } = await openBook('Power readings')
  expect(changes).toEqual([])
  // Not awaited, because the promise stays pending until the dialog is answered.
  void book.changeMeter()
  await waitUntilSettled()
  const { change } = getTopmostDialogProps() as { change: MeterChange }
  expect(change.old_meter_grid_end).toBe(48_210)
  // Imitates a reading added while the dialog is open: the dialog was filled with 48210, but the
  // request must contain 48300.
  demo.setReply(`GET ${UNIT}/reading`, success([{ grid: 48_300 }]))
  await answerDialog({ ...change, grid_start: 5, dg_start: 7 })
  expect(demo.getRequests(`POST ${UNIT}/reading/change`)[0]?.body).toMatchObject({
    old_meter_grid_end: 48_300,
    old_meter_id: 1,
  })
  expect(book.view).toBe('config')
  // Saves the settings unchanged. The start values 5 and 7 must come from the stored configuration
  // and not fall back to 0.
  await book.saveMeterConfig(book.config.value!.data!)
  expect(demo.getRequests(`POST ${UNIT}/config`)[0]?.body).toMatchObject({ grid_start: 5, dg_start: 7 })
})

test("a meter without a configuration can be set up, but a stored one is not replaced if it can't be loaded", async () => {
  expectLogged(/Not set up/)
  demo.setReply(`GET ${UNIT}/config`, refusal('Not set up.'))
  const first = (await openBook('Water meter')).book
  expect(first.view).toBe('config')
  await first.saveMeterConfig({ unit_no: 'A-101' })
  expect([first.view, demo.getRequests(`POST ${UNIT}/config`)]).toEqual(['view', [expect.anything()]])

  // The configuration now has an id from the first save, but loading it is still refused. The save
  // stops before its POST, so the count of requests stays at one.
  await first.saveMeterConfig({ unit_no: 'B-101' })
  expect([getShownMessages().at(-1), demo.getRequests(`POST ${UNIT}/config`)]).toEqual([
    'error: Not set up.',
    [expect.anything()],
  ])
})
