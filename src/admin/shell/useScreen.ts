import { inject, type InjectionKey } from 'vue'
import type { Controller } from '@/common/screen/Controller'
import { useController } from '@/common/screen/useController'
import type { LoginController } from './LoginController'

export const SHELL: InjectionKey<LoginController> = Symbol()

/** For views inside the frame. A dialog lies outside it, and is handed what it needs. */
export const useShell = () => inject(SHELL)!

/** Creates a view's screen with the shell, starts it, and ends it with the view. */
export function useScreen<T extends Controller, Args extends unknown[]>(
  Class: new (shell: LoginController, ...args: Args) => T,
  ...args: Args
): T {
  return useController(Class, useShell(), ...args)
}
