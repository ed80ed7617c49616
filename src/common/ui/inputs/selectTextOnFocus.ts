// When a number field, a picker, a search field or a field with a preset name (`data-preset`) gets the focus, its text
// is selected, so that typing replaces it. A second click places the cursor.

const FIELDS_SELECTED_ON_FOCUS = '[type=number], [role=combobox], [role=search] [type=text], [data-preset]'

/** The field that has been clicked or edited since it got the focus. */
let clickedOrEditedField: EventTarget | null
/** The field on which a click began. Its text is selected even if the click ends outside the field. */
let pressedField: HTMLInputElement | undefined

const selectsTextOnFocus = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && target.matches(FIELDS_SELECTED_ON_FOCUS)

export function selectTextOnFocus(): void {
  // Selects the text of a field that gets the focus, except in two cases:
  // 1. The person returns to the window and to a field that they were editing. Typing would replace its text.
  // 2. The person clicks the field. WebKit would remove this selection, so the text is selected after the click.
  addEventListener(
    'focusin',
    ({ target }) =>
      target !== clickedOrEditedField && target !== pressedField && selectsTextOnFocus(target) && target.select(),
  )
  addEventListener('focusout', ({ target }) => target !== document.activeElement && (clickedOrEditedField = null))
  addEventListener('input', ({ target }) => (clickedOrEditedField = target))
  // Enter saves a number field that is marked with `data-saves-itself`. The field then no longer counts as edited, so
  // that the next click selects its text again and typing replaces the text.
  addEventListener('keydown', ({ key }) => key === 'Enter' && (clickedOrEditedField = null))
  addEventListener('mousedown', ({ target, button, shiftKey }) => {
    pressedField = target !== clickedOrEditedField && selectsTextOnFocus(target) ? target : undefined
    // Removes the selection first. Otherwise the mouse would drag the selected text, and the click would not place the
    // cursor.
    if (!button && !shiftKey && selectsTextOnFocus(target)) getSelection()?.removeAllRanges()
  })
  for (const type of ['mouseup', 'contextmenu']) addEventListener(type, selectTextInPressedField)
  // Prevents dragging, which would move the selected text to where the mouse button is released.
  addEventListener('dragstart', (event) => event.target instanceof HTMLInputElement && event.preventDefault())
}

function selectTextInPressedField(): void {
  if (!pressedField) return
  pressedField.select()
  clickedOrEditedField = pressedField
  pressedField = undefined
}
