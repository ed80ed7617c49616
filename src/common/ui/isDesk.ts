import { shallowRef } from 'vue'

const query = matchMedia('(width >= 48rem)')

/** For what is too costly to draw and then hide with `desk-only`, such as a part of every row of a list. */
export const isDesk = shallowRef(query.matches)

const paper = matchMedia('print')

// A sheet is narrower than the window, and shows what that does.
query.addEventListener('change', () => paper.matches || (isDesk.value = query.matches))
