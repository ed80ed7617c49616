import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { signInOnSite } from '@/vantix/api/testing/signInOnSite'
import type { Vendor } from '@/vantix/records/asset'
import type { FieldType, PPMField } from '@/vantix/records/form'
import type { FieldHost } from '../fieldHost'
import { PickerInputController } from './PickerInputController'

function openPickerInput(type: FieldType, host: Partial<FieldHost>) {
  signInOnSite('admin')
  return startController(new PickerInputController({ field: { type } as PPMField }, host as FieldHost))
}

test('a location field shows the location of the record, not one that was only picked', async () => {
  const [gate, pool] = ['Main gate', 'Swimming pool'].map((name) => demo.site.graph.getByName('LOCATION', name))
  const values = reactive({ location: gate!.uuid })
  const input = await openPickerInput('select_location', { values, selectLocation() {} })
  await Promise.all([input.state.pick!(), answerDialog(pool)])
  expect(input.state.selectedRecordName).toBe('Main gate')

  values.location = pool!.uuid
  await waitUntilSettled()
  expect(input.state.selectedRecordName).toBe('Swimming pool')
})

test('a vendor field searches the vendors of the site and passes the chosen one to its host', async () => {
  const pickedNames: string[] = []
  const input = await openPickerInput('select-vendor', {
    values: {},
    associateVendor: ({ Name }) => pickedNames.push(Name),
  })
  void input.state.pick!()
  const search = getTopmostDialogProps()!.list as (text: string) => Promise<Vendor[]>
  await answerDialog((await search('volt'))[0])
  expect(pickedNames).toEqual(['Voltara Power'])
})
