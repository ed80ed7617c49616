import { computed, ref, watch, type Ref } from 'vue'

const STEP = 60

/**
 * A page of thousands of rows would hold the browser up for seconds, so its rows are drawn as they are scrolled to.
 * The result is for `LoadMore`. It starts from the top again when one of `order` changes.
 */
export function useGradualRendering<Row>(
  rows: Ref<readonly Row[]>,
  scroller: Readonly<Ref<Element | null>>,
  order: () => unknown[],
) {
  const count = ref(STEP)
  watch(
    () => JSON.stringify(order()),
    () => {
      count.value = STEP
      scroller.value?.scrollTo({ top: 0 })
    },
  )
  return computed(() => ({
    rows: rows.value.slice(0, count.value),
    hasMore: rows.value.length > count.value,
    showMore: () => (count.value += STEP),
    loading: false,
    failed: false,
  }))
}
