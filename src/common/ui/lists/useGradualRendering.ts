import { computed, ref, watch, type Ref } from 'vue'

const ROWS_PER_STEP = 60

/**
 * Renders only the first rows, and more as the person scrolls, because thousands at once would block the browser for
 * seconds. Pass the result to `LoadMore`. When a value of `getOrder` changes, the list starts at the top again.
 */
export function useGradualRendering<Row>(
  rows: Ref<readonly Row[]>,
  scroller: Readonly<Ref<Element | null>>,
  getOrder: () => unknown[],
) {
  const renderedCount = ref(ROWS_PER_STEP)
  watch(
    () => JSON.stringify(getOrder()),
    () => {
      renderedCount.value = ROWS_PER_STEP
      scroller.value?.scrollTo({ top: 0 })
    },
  )
  return computed(() => ({
    rows: rows.value.slice(0, renderedCount.value),
    hasMore: rows.value.length > renderedCount.value,
    showMore: () => (renderedCount.value += ROWS_PER_STEP),
    loading: false,
    failed: false,
  }))
}
