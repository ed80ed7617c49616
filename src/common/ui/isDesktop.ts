import { shallowRef } from 'vue'

const wideWindowQuery = matchMedia('(width >= 48rem)')

/**
 * Whether the window is wide. In long lists, use `v-if` with this value instead of the CSS class `desk-only`, because
 * creating hidden elements takes time.
 */
export const isDesktop = shallowRef(wideWindowQuery.matches)

const printQuery = matchMedia('print')

// Printing narrows the page. Ignore that change, so that the print keeps the window's layout.
wideWindowQuery.addEventListener('change', () => printQuery.matches || (isDesktop.value = wideWindowQuery.matches))
