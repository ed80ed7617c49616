/** Everything outside an open dialog is inert, so elements that must stay usable belong in the topmost dialog. */
export const getTopmostDialogOrPage = () => [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
