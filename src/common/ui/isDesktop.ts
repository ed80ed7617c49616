import { shallowRef } from 'vue'

const wideWindowQuery = matchMedia('(width >= 48rem)')

/** Whether the window is wide. For elements that are too costly to hide with `desk-only`, such as one in each row. */
export const isDesktop = shallowRef(wideWindowQuery.matches)

const printQuery = matchMedia('print')

// Printing narrows the page. Ignore that change, so that the print keeps the window's layout.
wideWindowQuery.addEventListener('change', () => printQuery.matches || (isDesktop.value = wideWindowQuery.matches))
