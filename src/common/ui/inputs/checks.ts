import { inFront } from '@/common/toast/inFront'
import { toast } from '@/common/toast'

/** `field` is a name among `FormFields`, or the `name` of a `FormField`. */
export type Check = readonly [failed: unknown, text: string, field?: string]

export interface MarkableField {
  name?: string
  element: HTMLElement
  /** Shows what is wrong; without a text, that nothing is. */
  mark(text?: string): void
  focus(): void
}

/** Every `FormField` enters itself here while it is drawn. */
export const drawnFields = new Set<MarkableField>()

/** It can't hand on what stands in it, such as half a date or "100+". Its record lacks that, or has the value before. */
export const isUnreadable = ({ validity }: Partial<HTMLInputElement>) =>
  Boolean(validity?.badInput || validity?.customError)

/** Whether something in a form can't be handed on. It then takes the focus. One that saves itself is none of the form's. */
export function isHeldUp(form: HTMLFormElement): boolean {
  const inputs = [...form.querySelectorAll<HTMLInputElement>('input:enabled')]
  const wrong = inputs.find((input) => isUnreadable(input) && !input.closest('[data-saves-itself]'))
  wrong?.reportValidity()
  wrong?.focus()
  return Boolean(wrong)
}

export const fieldAround = (input: Node) => [...drawnFields].find(({ element }) => element.contains(input))

const objectionIn = (field?: MarkableField) =>
  [...(field?.element.querySelectorAll('input') ?? [])].find(isUnreadable)?.validationMessage

/**
 * Whether no check failed. Otherwise the first failure (or the last, or all) is shown at its field, which takes the
 * focus. One whose field is not on view becomes a warning, so a controller's test finds it in `told()`.
 */
export function passes(checks: readonly Check[], show: 'first' | 'last' | 'all' = 'first'): boolean {
  const fields = fieldsInReach()
  const placeOf = ([, , name]: Check) => (name ? fields.find((field) => field.name === name) : undefined)
  const forms = checks.map((check) => placeOf(check)?.element.closest('form'))
  if (forms.some((form) => form && isHeldUp(form))) return false
  const failures = checks.flatMap((check): Check[] => {
    const objection = objectionIn(placeOf(check))
    return objection ? [[true, objection, check[2]]] : check[0] ? [check] : []
  })
  const shown = { first: failures.slice(0, 1), last: failures.slice(-1), all: failures }[show]
  const textsAt = (field?: MarkableField) => shown.filter((check) => placeOf(check) === field).map(([, text]) => text)

  for (const field of fields) field.mark(textsAt(field).join('\n'))
  const first = shown.map(placeOf).find(Boolean)
  // One that saves itself is checked as it is left. Taking the focus back would keep the person in it.
  if (first && !first.element.querySelector('[data-saves-itself]')) focusOn(first)
  toast('warning', textsAt(undefined), { about: 'checks' })
  return !failures.length
}

/** A save may check again what it has just looked up, and its form can take the focus only once that is over. */
function focusOn(field: MarkableField): void {
  if (field.element.closest('[inert]')) setTimeout(field.focus)
  else field.focus()
}

/** Those of the topmost dialog, or else of the page. Where two forms share a name, the one being used comes first. */
function fieldsInReach(): MarkableField[] {
  const layer = inFront()
  const form = document.activeElement?.closest('form')
  const isInUse = ({ element }: MarkableField) => Number(form?.contains(element) ?? false)
  return [...drawnFields]
    .filter(({ element }) => layer.contains(element) && element.checkVisibility?.() !== false)
    .sort((one, other) => isInUse(other) - isInUse(one))
}
