import { expect, test } from 'vitest'
import { told } from '../testing/harness'
import { asOneAction, toast, type Tone } from '.'

const complete = (last: Tone) =>
  asOneAction('complete', async () => {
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
