// A failed check, shown at its field. The field names the place of its note with `aria-describedby`.
import { showMessage } from './page'

export type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

export const getFormField = (form: HTMLFormElement, name: string) => form.querySelector<Field>(`[name="${name}"]`)!

/** Marks a field and takes the focus there; without a problem, takes the mark away. True when all is well. */
export function check(field: Field, problem: string | false): boolean {
  field.setAttribute('aria-invalid', String(Boolean(problem)))
  showMessage(field.getAttribute('aria-describedby')!, problem)
  if (problem) field.focus()
  return !problem
}
