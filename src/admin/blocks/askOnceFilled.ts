import { askBeforeLeavingChanged } from '@/common/ui/dialogs/backStack'

const isFilled = (value: unknown) => (Array.isArray(value) ? value.length > 0 : Boolean(value))

/**
 * For an empty form that stands on the screen itself, and not in a dialog or a view: once something is in it, leaving
 * asks first. `empty` drops it. In `start()`: `this.onEnd(askOnceFilled(() => this.newUser, this.clear))`.
 */
export const askBeforeLeavingFilled = (form: () => object, empty: () => void) =>
  askBeforeLeavingChanged(() => Object.values(form()).some(isFilled), empty)
