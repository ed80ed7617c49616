import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { DataService } from '@/common/http/DataService'
import { demo, waitUntilSettled, startController } from '@/common/testing/harness'
import { openShell } from '@/admin/testing/openScreen'
import { RemarkEditor } from './RemarkEditor'

test.each([
  ['', [1], 'editunitremarks', { id: 1, remark: 'Pays every quarter by cheque.' }],
  ['Disputed.', [1], 'editunitremarks', { id: 1, remark: 'Pays every quarter by cheque.\nDisputed.' }],
  ['Disputed.', [1, 2], 'addunitremark', { user_id: 5, remark_category_id: 2, remark: 'Disputed.' }],
])(
  'if the unit has a remark in category 1 only, the text "%s" in the categories %j is saved by %s',
  async (enteredText, categories, call, body) => {
    await openShell()
    const editor = await startController(new RemarkEditor({ id: 5, flat_no: 'A-101' }))
    editor.form.remark = enteredText
    for (const id of categories) {
      editor.form.remark_category_id = id
      await nextTick()
      await waitUntilSettled()
    }
    await editor.save()
    expect(demo.requests.at(-1)).toMatchObject({ path: `main/${call}`, body: { flat_no: 'A-101', ...body } })
  },
)

test('a save waits until the existing remark of the category has loaded', async () => {
  await openShell()
  const editor = await startController(new RemarkEditor({ id: 5, flat_no: 'A-101' }))
  editor.form.remark = 'Disputed.'
  editor.form.remark_category_id = 1
  await nextTick()
  await editor.save()
  expect(demo.requests.at(-1)).toMatchObject({ path: 'main/editunitremarks', body: { id: 1 } })
})

test.each([
  ['Theirs.', 'Theirs.\nDisputed.'],
  // An earlier save has already stored this remark, but its response was lost.
  ['Disputed.', 'Disputed.'],
])('if a colleague stores "%s" in the same category meanwhile, that remark is changed', async (storedText, remark) => {
  await openShell()
  const editor = await startController(new RemarkEditor({ id: 5, flat_no: 'A-101' }))
  editor.form = { remark_category_id: 2, remark: 'Disputed.' }
  await waitUntilSettled()
  const colleaguesRemark = { flat_no: 'A-101', user_id: 5, remark_category_id: 2, remark: storedText }
  await DataService.postRequest('addunitremark', colleaguesRemark)
  await editor.save()
  expect(demo.requests.at(-1)).toMatchObject({ path: 'main/editunitremarks', body: { remark } })
})
