import { shallowRef } from 'vue'

const wideWindowQuery = matchMedia('(width >= 48rem)')

/** For parts that are too costly to render and then hide with `desk-only`, such as a part of every row. */
export const isDesktop = shallowRef(wideWindowQuery.matches)

const printQuery = matchMedia('print')

// Printing narrows the page. Ignore that change, so that the print keeps the window's layout.
wideWindowQuery.addEventListener('change', () => printQuery.matches || (isDesktop.value = wideWindowQuery.matches))
