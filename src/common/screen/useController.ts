import { onScopeDispose } from 'vue'
import { reloadables, type Controller } from './Controller'

export function useController<T extends Controller, Args extends unknown[]>(
  Class: new (...args: Args) => T,
  ...args: Args
): T {
  const controller = new Class(...args)
  reloadables.add(controller)
  onScopeDispose(() => {
    reloadables.delete(controller)
    controller.end()
  })
  controller.start()
  return controller
}
