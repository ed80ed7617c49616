// The chart engine with only what a pie chart needs, because every further part makes the download larger.
import { PieChart } from 'echarts/charts'
import { TooltipComponent } from 'echarts/components'
import { use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

use([PieChart, TooltipComponent, SVGRenderer])

export { init } from 'echarts/core'
