import { refusal } from '@demo/core/route'
import { components } from '@demo/home/components'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { ComponentController } from './ComponentController'

const POST = 'POST main/moduleComponent'

test('a new component needs all values and a unique name, but an existing component can get any name', async () => {
  const screen = await openScreen(ComponentController)
  const [first, second] = screen.componentList
  expect(await screen.postComponent({ name: 'New', module_id: 1, html: '' })).toBe(false)
  expect(await screen.postComponent({ name: first!.name, module_id: 1, html: '<p>' })).toBe(false)
  expect(await screen.postComponent({ ...second!, name: first!.name })).toBe(true)
  demo.setReply(POST, refusal('Too long.'))
  expect(await screen.postComponent({ name: 'New', module_id: 1, html: '<p>' })).toBe(false)
  expect(getShownMessages()).toEqual([
    'warning: Missing value !',
    'warning: Duplicate Name Not Accept  !',
    'success:  Component Update successfully',
    'error: Too long.',
  ])
})

test('a component can be cloned only once, and its clone is a draft that can become the active version', async () => {
  const screen = await openScreen(ComponentController)
  const original = screen.componentList[0]!
  const { id: _id, ...fields } = original
  const name = `${original.name}_Copy`
  await screen.cloneComponent(original)
  await waitUntilSettled()
  await screen.cloneComponent(original)
  expect(demo.getRequests(POST).map(({ body }) => body)).toEqual([{ ...fields, name, active: 0 }])
  expect(getShownMessages()).toContain(`warning: Duplicate Clone Name :- ${name} ! `)

  await screen.postComponent({ name: 'Elsewhere', module_id: 1, code: original.code, html: '<p>' })
  void screen.componentWiseFilter(original)
  await waitUntilSettled()
  const versions = () => [screen.iSselectedComponent, screen.componentDraft].map((list) => list.map((one) => one.name))
  expect(versions()).toEqual([[original.name], [name]])
  await screen.selectedComponentMap(screen.componentDraft[0]!.id)
  await waitUntilSettled()
  expect(versions()).toEqual([[name], [original.name]])
})

test('saving the markup keeps the name and state that a colleague has changed meanwhile', async () => {
  const screen = await openScreen(ComponentController)
  const opened = { ...screen.componentList[0]! }
  Object.assign(components(demo.site)[0]!, { active: 0, name: 'Renamed' })
  expect(await screen.postComponent({ ...opened, html: '<p>' }, opened)).toBe(true)
  expect(components(demo.site)[0]).toMatchObject({ active: 0, name: 'Renamed', html: '<p>' })
})

test('a deleted component disappears from the list of its module', async () => {
  const screen = await openScreen(ComponentController)
  const deletedComponent = screen.componentList[0]!
  screen.filterModuleBasedComponent(String(deletedComponent.module_id))
  const before = screen.list.table.matchingRows
  expect(before.length).toBeLessThan(screen.componentList.length)
  void screen.deleteComponent(deletedComponent)
  await answerDialog({})
  expect(screen.list.table.matchingRows).toEqual(before.slice(1))
})
