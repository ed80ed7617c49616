import { HeatmapChart } from 'echarts/charts'
import { CalendarComponent, TooltipComponent, VisualMapContinuousComponent } from 'echarts/components'
import { use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

use([HeatmapChart, CalendarComponent, TooltipComponent, VisualMapContinuousComponent, SVGRenderer])

export { init } from 'echarts/core'
