import { onWatcherCleanup, reactive, watch, type Ref } from 'vue'

/** Counts the QR codes in an element until all that are `wanted` have arrived or failed. */
export function useDrawnCodes(sheet: Readonly<Ref<HTMLElement | null>>, wanted: () => unknown[]) {
  const codes = reactive({ done: 0, failed: 0 })

  function count() {
    const over = [...(sheet.value?.querySelectorAll<HTMLImageElement>('img.code') ?? [])].filter(
      (code) => code.complete,
    )
    codes.done = over.length
    codes.failed = over.filter((code) => !code.naturalWidth).length
  }

  function follow({ length }: unknown[]) {
    count()
    const timer = setInterval(() => (codes.done < length ? count() : clearInterval(timer)), 30)
    onWatcherCleanup(() => clearInterval(timer))
  }

  watch(wanted, follow, { immediate: true, flush: 'post' })
  return codes
}
