import { inject, type InjectionKey } from 'vue'
import type { Controller } from '@/common/screen/Controller'
import { useController } from '@/common/screen/useController'
import type { LoginController } from './LoginController'

export const SHELL_KEY: InjectionKey<LoginController> = Symbol()

/** Works only in views inside the frame. A dialog is outside of it, so it needs the shell as a prop. */
export const useShell = () => inject(SHELL_KEY)!

/** Creates and starts a screen's controller for a view. It ends together with the view. */
export function useScreen<T extends Controller, Args extends unknown[]>(
  ControllerClass: new (shell: LoginController, ...args: Args) => T,
  ...args: Args
): T {
  return useController(ControllerClass, useShell(), ...args)
}
