import { expect, test } from 'vitest'
import { InputTracker } from './InputTracker'

test('an upload saves only its file, and the next save saves the whole form', () => {
  document.body.innerHTML = '<form><input /><input type="file" /><button>Save</button></form>'
  const [text, file] = document.querySelectorAll('input')
  const tracker = new InputTracker()
  const trackEvent = (type: string, target: Element) => tracker.trackInput({ type, target } as never)
  function save() {
    const write = tracker.registerWrite()
    write.markSent()
    write.markFinished(true)
  }

  trackEvent('keydown', text!)
  text!.value = 'Deposited today'
  trackEvent('input', file!)
  save()
  expect(tracker.hasChanges, 'after the upload').toBe(true)

  trackEvent('pointerdown', document.querySelector('button')!)
  save()
  expect(tracker.hasChanges, 'after the save').toBe(false)
})

test('an invalid text in a field that is saved on leaving counts as unsaved, but not a stored text that was only clicked', () => {
  document.body.innerHTML = '<p data-not-saved><input type="email" value="reception" data-saves-itself /></p>'
  const field = document.querySelector('input')!
  const tracker = new InputTracker()
  const hasChangesAfter = (type: string) => {
    tracker.trackInput({ type, target: field } as never)
    return tracker.hasChanges
  }
  expect(['pointerdown', 'input', 'keydown'].map(hasChangesAfter)).toEqual([false, true, true])
  field.value = 'reception@example.com'
  expect(tracker.hasChanges).toBe(false)
})
