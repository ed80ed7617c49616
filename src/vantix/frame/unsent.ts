// What could not be saved outlasts its viewer, though not the page. So it is sent again once the network is back and
// before a sign-out, and leaving the page asks first.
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

export const sendUnsent = () => Promise.all(unsent().map(({ sendAgain }) => sendAgain()))

addEventListener('online', sendUnsent, true)
// A sign-out has asked already.
addEventListener('beforeunload', (event) => session.user && hasUnsent() && event.preventDefault())
