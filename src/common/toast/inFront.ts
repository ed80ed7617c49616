/** The topmost dialog, or else the page: all that lies behind it can't be used. */
export const getTopmostDialogOrPage = () => [...document.querySelectorAll('dialog[open]')].at(-1) ?? document.body
