/** An open dialog makes everything outside it inert. Elements that must stay usable have to be inside this one. */
export const getTopmostDialogOrPage = () => [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
