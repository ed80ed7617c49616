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
