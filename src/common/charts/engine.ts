// Only the kinds of chart that are in use, since each one is paid for in download.
import { PieChart } from 'echarts/charts'
import { TooltipComponent } from 'echarts/components'
import { use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

use([PieChart, TooltipComponent, SVGRenderer])

export { init } from 'echarts/core'
