// What could not be saved outlasts its viewer, though not the page. So leaving the page asks first, and once the network
// is back it is sent again.
import { session } from './session'

interface Keeper {
  isUnsent: () => boolean
  sendAgain: () => unknown
}

const keepers = new Map<string, Keeper>()

/**
 * The next keeper of the same name takes the place of this one, as when a record is opened again. Call the returned
 * function once its viewer has closed and everything is saved.
 */
export function keepUnsent(name: string, keeper: Keeper): () => void {
  keepers.set(name, keeper)
  // The question before a sign-out must not need the network.
  import('@/common/ui/dialogs/AskDialog.vue').catch(console.info)
  return () => void (keepers.get(name) === keeper && keepers.delete(name))
}

const unsent = () => [...keepers.values()].filter((keeper) => keeper.isUnsent())

export const hasUnsent = () => unsent().length > 0

addEventListener('online', () => unsent().forEach(({ sendAgain }) => sendAgain()), true)
// A sign-out has asked already.
addEventListener('beforeunload', (event) => session.user && hasUnsent() && event.preventDefault())
