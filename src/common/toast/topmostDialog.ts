/** An open dialog makes everything outside it inert. Elements that must stay usable belong into the topmost one. */
export const getTopmostDialogOrPage = () => [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
