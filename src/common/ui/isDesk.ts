import { shallowRef } from 'vue'

const query = matchMedia('(width >= 48rem)')

/** For what is too costly to draw and then hide with `desk-only`, such as a part of every row of a list. */
export const isDesk = shallowRef(query.matches)

query.addEventListener('change', () => (isDesk.value = query.matches))
