import type { EChartsCoreOption, EChartsType, init } from 'echarts/core'
import { shallowRef, watchEffect, type Ref } from 'vue'

type Engine = { init: typeof init }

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
    const observer = new ResizeObserver(() => made.resize(size()))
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
