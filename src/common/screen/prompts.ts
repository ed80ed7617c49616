import type { Display } from './Display'

/** What a controller needs of the dialogs. They lie above this folder, so `mountApp` hands them in. */
export interface Prompts {
  panel: (display: Display) => void
  confirm: (question: {
    heading: string
    lines: string[]
    ok?: string
    cancel?: string
    danger?: boolean
  }) => Promise<unknown>
  /** Answers what marks the open form as saved. */
  beginWrite: () => (() => void) | undefined
}

export let prompts: Prompts

export const setPrompts = (given: Prompts) => void (prompts = given)
