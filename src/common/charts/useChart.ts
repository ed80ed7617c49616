import type { EChartsCoreOption, EChartsType, init } from 'echarts/core'
import { shallowRef, watchEffect, type Ref } from 'vue'

type Engine = { init: typeof init }

/** A sheet is narrower than the window. Nothing is drawn anew for it, but a picture with its own measure is scaled. */
function fitPaper(element: HTMLElement, { width, height }: { width: number; height: number }): void {
  const picture = element.querySelector('svg')
  picture?.setAttribute('viewBox', `0 0 ${width} ${height}`)
  for (const part of [picture, picture?.parentElement]) if (part) part.style.width = '100%'
}

/** Draws into an element once the engine has arrived, and follows the option and the element's size. */
export function useChart(
  loading: Promise<Engine>,
  picture: Readonly<Ref<HTMLElement | null>>,
  option: () => EChartsCoreOption,
) {
  const engine = shallowRef<Engine>()
  const chart = shallowRef<EChartsType>()
  void loading.then((loaded) => (engine.value = loaded))

  watchEffect((onCleanUp) => {
    const element = picture.value
    if (!engine.value || !element) return
    // The engine complains of an element without a size, as one in a hidden tab is.
    const size = () => ({ width: element.clientWidth || 1, height: element.clientHeight || 1 })
    const made = engine.value.init(element, null, { renderer: 'svg', ...size() })
    const observer = new ResizeObserver(() => {
      made.resize(size())
      fitPaper(element, size())
    })
    observer.observe(element)
    chart.value = made
    onCleanUp(() => {
      observer.disconnect()
      chart.value = undefined
      made.dispose()
    })
  })

  watchEffect(() => chart.value?.setOption(option(), { notMerge: true }))
}
