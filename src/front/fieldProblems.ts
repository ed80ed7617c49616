// Shows problems of form fields. A field's `aria-describedby` is the id of the element that shows the field's problem.
import { showMessage } from './page'

export type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

export const getFormField = (form: HTMLFormElement, name: string) => form.querySelector<Field>(`[name="${name}"]`)!

/** Shows a problem and moves the focus to the field. `false` removes the problem. Returns true if there is none. */
export function showProblemAndGetValidity(field: Field, problem: string | false): boolean {
  field.setAttribute('aria-invalid', String(Boolean(problem)))
  showMessage(field.getAttribute('aria-describedby')!, problem)
  if (problem) field.focus()
  return !problem
}
