import './olderBrowsers'
import './style/app.css'
import { createApp, h, type Component, type Plugin } from 'vue'
import { reportError } from '../http/reportError'
import { forgetLostWritesOnInput } from '../screen/Controller'
import { setPrompts } from '../screen/prompts'
import { dialogPrompts } from './dialogPrompts'
import { syncHistoryWithOpenViews } from './dialogs/backHistory'
import DialogHost from './dialogs/DialogHost.vue'
import { reportUnparsableInput } from './inputs/checks'
import { addEnterKeyListeners } from './inputs/enterKey'
import { addNumberFieldListeners } from './inputs/numberFields'
import { selectTextOnFocus } from './inputs/selectTextOnFocus'
import { fireMissingSelectEvents } from './inputs/fireMissingSelectEvents'
import PageStatus from './PageStatus.vue'

/** Mounts an app, together with what every page has: dialogs, the progress bar and the message about a lost network. */
export function mountApp(root: Component, ...plugins: Plugin[]): void {
  setPrompts(dialogPrompts)
  const app = createApp(() => [h(PageStatus), h(root), h(DialogHost)])
  app.config.errorHandler = (error) => reportError(error)
  addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    reportError(event.reason)
  })
  addEventListener('input', forgetLostWritesOnInput, { capture: true })
  addEventListener('change', keepUnparsableNumber, { capture: true })
  addEventListener('submit', blockSubmitIfUnparsable, { capture: true })
  addEventListener('compositionstart', updateWhileComposing)
  addNumberFieldListeners()
  addEnterKeyListeners()
  selectTextOnFocus()
  fireMissingSelectEvents()
  syncHistoryWithOpenViews()
  plugins.forEach((plugin) => app.use(plugin))
  app.mount('#app')
}

/**
 * If a number field contains an unreadable text, such as "100+", the browser reports an empty value. Vue must not get
 * this event, because it would empty the field.
 */
function keepUnparsableNumber(event: Event): void {
  if ((event.target as Partial<HTMLInputElement>).validity?.badInput) event.stopPropagation()
}

/** Blocks a form with an unreadable number. The browser itself doesn't check forms with `novalidate`. */
function blockSubmitIfUnparsable(event: SubmitEvent): void {
  if (!reportUnparsableInput(event.target as HTMLFormElement)) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * Lets `v-model` follow each letter. Vue marks a field while a word is being composed, and ignores its text until the
 * word is complete. Keyboards on Android phones compose every word, so this removes the mark.
 */
function updateWhileComposing({ target }: Event): void {
  Object.assign(target!, { composing: false })
}
