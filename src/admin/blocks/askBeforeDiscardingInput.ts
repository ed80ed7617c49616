import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'

const hasValue = (value: unknown) => (Array.isArray(value) ? value.length > 0 : Boolean(value))

/**
 * If the form contains something, the person is asked before they leave the screen. Use this for a form that is always
 * visible on its screen, not for a form that the person opens. Call it in `start()`:
 * `this.onEnd(askBeforeDiscardingInput(() => this.newUser, this.clear))`
 */
export const askBeforeDiscardingInput = (getForm: () => object, clearForm: () => void) =>
  askBeforeDiscarding(() => Object.values(getForm()).some(hasValue), clearForm)
