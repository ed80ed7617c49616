import type { Display } from './Display'

/** What a controller needs of the dialogs. This folder may not import `ui/`, so `mountApp` hands them in. */
export interface Prompts {
  panel: (display: Display) => void
  confirm: (question: {
    heading: string
    lines: string[]
    ok?: string
    cancel?: string
    danger?: boolean
  }) => Promise<unknown>
  /** Called as a write starts. The function that it returns hears whether the open form was saved. */
  beginWrite: () => ((accepted: boolean) => void) | undefined
}

export let prompts: Prompts

export const setPrompts = (given: Prompts) => void (prompts = given)
