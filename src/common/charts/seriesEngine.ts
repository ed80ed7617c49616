// The chart engine for columns, bars and lines. It is a separate file, so that pages with only pie charts load less.
import { BarChart, LineChart } from 'echarts/charts'
import { GridComponent, LegendScrollComponent, TooltipComponent } from 'echarts/components'
import { use } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { SVGRenderer } from 'echarts/renderers'

use([BarChart, LineChart, GridComponent, LegendScrollComponent, TooltipComponent, LabelLayout, SVGRenderer])

export { init } from 'echarts/core'
