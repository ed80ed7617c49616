import { shallowRef } from 'vue'

const wideWindowQuery = matchMedia('(width >= 48rem)')

/**
 * Whether the window is wide. Use this for elements in each row of a list, because the CSS class `desk-only` hides
 * elements, but doesn't save the time to create them.
 */
export const isDesktop = shallowRef(wideWindowQuery.matches)

const printQuery = matchMedia('print')

// Printing narrows the page. Ignore that change, so that the print keeps the window's layout.
wideWindowQuery.addEventListener('change', () => printQuery.matches || (isDesktop.value = wideWindowQuery.matches))
