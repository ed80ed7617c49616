import { onScopeDispose } from 'vue'
import { onScreen, type Controller } from './Controller'

/** Creates a view's controller, starts it, and ends it with the view. */
export function useController<T extends Controller, Args extends unknown[]>(
  Class: new (...args: Args) => T,
  ...args: Args
): T {
  const controller = new Class(...args)
  onScreen.add(controller)
  onScopeDispose(() => {
    onScreen.delete(controller)
    controller.end()
  })
  controller.start()
  return controller
}
