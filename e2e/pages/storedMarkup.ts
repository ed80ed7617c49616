// A page that shows only stored markup, for the tests of its interpreter.
import { createApp, h, reactive, shallowReactive } from 'vue'
import StoredMarkup from '@/common/markup/StoredMarkup.vue'

const content = shallowReactive<{ markup: string; record?: object }>({ markup: '' })
const calls: unknown[][] = []
const recordCall = (...args: unknown[]) => calls.push(args)
const operations = { load: recordCall, store: recordCall }
const isLoadCall = (name: string) => name === 'load'

const testPage = {
  calls,
  content,
  /** The text on the page when the component last reported that the markup was drawn. */
  drawnText: '',
  showMarkup(markup: string, record?: object) {
    calls.length = 0
    Object.assign(content, { markup, record: record && reactive({ ...record, page: window }) })
  },
}

declare global {
  interface Window {
    testPage: typeof testPage
  }
}

window.testPage = testPage
const onDrawn = () => (testPage.drawnText = document.querySelector('.stored-markup > div')!.shadowRoot!.textContent!)
createApp(() => h(StoredMarkup, { ...content, operations, isReadOnlyCall: isLoadCall, onDrawn })).mount('#app')
