import { expect, test, vi } from 'vitest'
import { told } from '../testing/harness'
import { showOneSuccess, toast, removeOldToasts, type Tone } from '.'

const complete = (last: Tone) =>
  showOneSuccess('complete', async () => {
    toast('success', 'Remarks saved')
    toast(last, 'The outcome')
  })

test('an action of several writes tells one outcome, and its error ends when it succeeds', async () => {
  toast('error', 'Something else')
  await complete('error')
  expect(told()).toEqual(['error: Something else', 'error: The outcome'])
  await complete('success')
  expect(told()).toEqual(['error: Something else', 'success: The outcome'])
})

test('a screen takes its refusals along as it is left, but not a success or the reason for leaving', () => {
  vi.useFakeTimers()
  toast('error', 'Name is missing')
  toast('info', 'No changes found!')
  toast('success', 'Saved')
  vi.advanceTimersByTime(1500)
  toast('error', 'This record does not exist')
  removeOldToasts()
  expect(told()).toEqual(['success: Saved', 'error: This record does not exist'])
})
