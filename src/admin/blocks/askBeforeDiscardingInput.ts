import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'

const hasValue = (value: unknown) => (Array.isArray(value) ? value.length > 0 : Boolean(value))

/**
 * For a form that is always visible on the screen, not in a dialog or a view. If it contains something, the person is
 * asked before they leave the screen. In `start()`:
 * `this.onEnd(askBeforeDiscardingInput(() => this.newUser, this.clear))`
 */
export const askBeforeDiscardingInput = (getForm: () => object, clearForm: () => void) =>
  askBeforeDiscarding(() => Object.values(getForm()).some(hasValue), clearForm)
