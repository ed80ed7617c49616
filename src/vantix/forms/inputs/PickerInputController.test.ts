import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, started } from '@/common/testing/harness'
import { onSite } from '@/vantix/api/testing/onSite'
import type { Vendor } from '@/vantix/records/asset'
import type { FieldType, PPMField } from '@/vantix/records/form'
import type { FieldHost } from '../fieldHost'
import { PickerInputController } from './PickerInputController'

function open(type: FieldType, host: Partial<FieldHost>) {
  onSite('admin')
  return started(new PickerInputController({ field: { type } as PPMField }, host as FieldHost))
}

test('a location field names the location that the record holds, not one that was only picked', async () => {
  const [gate, pool] = ['Main gate', 'Swimming pool'].map((name) => demo.site.graph.named('LOCATION', name))
  const values = reactive({ location: gate!.uuid })
  const input = await open('select_location', { values, selectLocation() {} })
  await Promise.all([input.kind.pick!(), answerDialog(pool)])
  expect(input.kind.chosen).toBe('Main gate')

  values.location = pool!.uuid
  await waitUntilSettled()
  expect(input.kind.chosen).toBe('Swimming pool')
})

test('a vendor field searches the vendors of the site and hands the choice to its host', async () => {
  const taken: string[] = []
  const input = await open('select-vendor', { values: {}, associateVendor: ({ Name }) => taken.push(Name) })
  void input.kind.pick!()
  const search = getTopmostDialogProps()!.list as (text: string) => Promise<Vendor[]>
  await answerDialog((await search('volt'))[0])
  expect(taken).toEqual(['Voltara Power'])
})
