import type { Display } from './Display'

/** Whether the person has given the form up since, and not merely left it. While they are asked, it awaits the answer. */
export type IsDiscarded = () => Promise<boolean>

/** What a controller needs of the dialogs. This folder may not import `ui/`, so `mountApp` hands them in. */
export interface Prompts {
  panel: (display: Display) => void
  confirm: (question: {
    heading: string
    lines: string[]
    ok?: string
    cancel?: string
    danger?: boolean
    until?: Promise<unknown>
  }) => Promise<unknown>
  /** Called as a write is prepared. */
  beginWrite: () => {
    /** The person has left the open form since. */
    hasLeft: () => boolean
    isDiscarded: IsDiscarded
    /** The request goes out now: what it sends is saved even if the form is left. */
    sent: () => void
    /** Hears whether that form was saved. */
    end: (accepted: boolean) => void
  }
}

export let prompts: Prompts

export const setPrompts = (given: Prompts) => void (prompts = given)
