import { onWatcherCleanup, reactive, watch, type Ref } from 'vue'

/** Counts the QR codes in `sheet` that are drawn or have failed. Stops when this is true for all labels. */
export function useCodeProgress(sheet: Readonly<Ref<HTMLElement | null>>, getLabels: () => unknown[]) {
  const progress = reactive({ finishedCount: 0, failedCount: 0 })

  function updateProgress() {
    const finishedCodes = [...(sheet.value?.querySelectorAll<HTMLImageElement>('img.code') ?? [])].filter(
      (code) => code.complete,
    )
    progress.finishedCount = finishedCodes.length
    progress.failedCount = finishedCodes.filter((code) => !code.naturalWidth).length
  }

  function updateProgressUntilFinished({ length }: unknown[]) {
    updateProgress()
    const timer = setInterval(() => (progress.finishedCount < length ? updateProgress() : clearInterval(timer)), 30)
    onWatcherCleanup(() => clearInterval(timer))
  }

  watch(getLabels, updateProgressUntilFinished, { immediate: true, flush: 'post' })
  return progress
}
