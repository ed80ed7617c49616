import { shallowReactive, type Component, type InjectionKey } from 'vue'
import { readScreenAgain } from '@/common/screen/Controller'
import { addLayer } from './backStack'

export interface DialogOptions {
  size?: 'sm' | 'md' | 'lg' | 'xl'
  /** A click beside the dialog does not dismiss it. Forms do not need this: once typed in, they ask first. */
  stay?: boolean
  /** Neither Escape nor Back dismisses it, nor a click beside it. */
  locked?: boolean
  /** The dialog is dismissed when this settles. */
  until?: Promise<unknown>
  /** It stays until it is read, also when the screen is left: it may have come while the next one was loading. */
  lasts?: boolean
  /** Nothing is typed in it, so it comes at once, also while somebody types on. */
  message?: boolean
}

// Generic components are functions; all others are constructors.
type PropsOf<C> = C extends new (...args: never[]) => { $props: infer Props }
  ? Props
  : C extends (props: infer Props, ...rest: never[]) => unknown
    ? Props
    : never

type Given<C> = Omit<PropsOf<C>, 'onDone'>
type Result<C> = PropsOf<C> extends { onDone?: (result: infer R) => unknown } ? R : never

export interface OpenDialog {
  id: number
  view: () => Promise<{ default: Component }>
  props: Record<string, unknown>
  options: DialogOptions
  close: (result?: unknown) => void
  /** Dismisses it, but asks first when something was typed in it. */
  leave: (isCancel?: boolean) => Promise<void>
}

/** The open dialogs, the topmost last. `DialogHost` draws them. */
export const dialogs = shallowReactive<OpenDialog[]>([])

/** The dialog that a view stands in. */
export const OWN_DIALOG: InjectionKey<OpenDialog> = Symbol()

let opened = 0

/** Shows a view as a dialog. The answer is what the view emits as `done`; undefined when it was dismissed. */
export function openDialog<C extends Component>(
  view: () => Promise<{ default: C }>,
  props: Given<C>,
  options: DialogOptions = {},
): Promise<Result<C> | undefined> {
  return new Promise((answer) => {
    const dismiss = () => {
      // Whoever opened it gets no result, and can't tell the list behind it what is stored after all.
      if (layer.typed.hasWrites) void layer.typed.written().then(readScreenAgain)
      dialog.close()
    }
    const layer = addLayer(dismiss, { locked: () => Boolean(options.locked) })
    const dialog: OpenDialog = {
      id: ++opened,
      view,
      props,
      options,
      leave: layer.leave,
      close(result) {
        layer.remove()
        if (dialogs.includes(dialog)) dialogs.splice(dialogs.indexOf(dialog), 1)
        answer(result as Result<C> | undefined)
      },
    }
    dialogs.push(dialog)
    options.until?.then(dismiss, dismiss)
  })
}

export function dismissDialogs(which: readonly OpenDialog[] = [...dialogs]): void {
  for (const dialog of which) dialog.close()
}

/** As a screen is left: what `lasts` stays. */
export const leaveDialogs = () => dismissDialogs(dialogs.filter(({ options }) => !options.lasts))
