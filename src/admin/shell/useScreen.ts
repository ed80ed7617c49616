import { inject, type InjectionKey } from 'vue'
import type { Controller } from '@/common/screen/Controller'
import { useController } from '@/common/screen/useController'
import type { LoginController } from './LoginController'

export const SHELL_KEY: InjectionKey<LoginController> = Symbol()

/**
 * Returns the shell, which contains the session, the rights and the navigation. Works only inside `Frame.vue`, which
 * draws the menu and the header around each screen. Dialogs are outside of `Frame.vue`, so they need the shell as a
 * prop.
 */
export const useShell = () => inject(SHELL_KEY)!

/** Creates and starts a screen's controller for a view. It ends together with the view. */
export function useScreen<T extends Controller, Args extends unknown[]>(
  ControllerClass: new (shell: LoginController, ...args: Args) => T,
  ...args: Args
): T {
  return useController(ControllerClass, useShell(), ...args)
}
