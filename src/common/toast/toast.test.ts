import { expect, test, vi } from 'vitest'
import { getShownMessages } from '../testing/harness'
import { runWithOneSuccessToast, toast, removeOldErrorsAndHints, type Tone } from '.'

const saveRemarksThen = (lastTone: Tone) =>
  runWithOneSuccessToast('complete', async () => {
    toast('success', 'Remarks saved')
    toast(lastTone, 'The outcome')
  })

test('an action with several writes shows one result, and its error disappears when it succeeds later', async () => {
  toast('error', 'Something else')
  await saveRemarksThen('error')
  expect(getShownMessages()).toEqual(['error: Something else', 'error: The outcome'])
  await saveRemarksThen('success')
  expect(getShownMessages()).toEqual(['error: Something else', 'success: The outcome'])
})

test('leaving a screen removes its errors and hints, but no successes and no messages of the last second', () => {
  vi.useFakeTimers()
  toast('error', 'Name is missing')
  toast('info', 'No changes found!')
  toast('success', 'Saved')
  vi.advanceTimersByTime(1500)
  toast('error', 'This record does not exist')
  removeOldErrorsAndHints()
  expect(getShownMessages()).toEqual(['success: Saved', 'error: This record does not exist'])
})
