import { watch } from 'vue'
import type { ScopeOptions } from '@/common/markup/Scope'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import type { AdminDashboardController } from '../AdminDashboardController'
import { openAddBreakdown } from '../operations/openAddBreakdown'
import { WIDGET_CLASSES, isReadOnlyCall } from '../widgets/widgetClasses'
import { MARKUP_HELPERS } from '../widgets/markupHelpers'
import { WidgetHost } from '../widgets/WidgetHost'
import { Widgets } from '../widgets/Widgets'

/** Creates the widgets of the home screen, and defines what the HTML of a dashboard component can read and call. */
export class BoardController extends Controller {
  readonly host: WidgetHost
  readonly widgets: Widgets[]

  constructor(private readonly home: AdminDashboardController) {
    super()
    this.host = this.addController(new WidgetHost(home))
    this.widgets = WIDGET_CLASSES.map((WidgetClass) => this.host.getWidgets(WidgetClass))
  }

  override start(): void {
    this.onEnd(watch(() => this.home.dashboardViewer.drawCount, this.host.cleanDashboardObjs, { flush: 'sync' }))
    for (const widget of this.widgets) widget.start()
  }

  getScopeOptions(): ScopeOptions {
    const { host, widgets } = this
    const { dashboardViewer, builder, occupancy } = this.home
    const { _component_data, dash_input, dash_output, dash_setup, markupVariables } = host
    const operations = {
      changeUrl: this.home.changeUrl,
      openComplaintMod: this.home.openComplaintMod,
      setRSWithComplaintStatus: this.home.setRSWithComplaintStatus,
      openAddBreakdown,
      removeItem: builder.removeItem,
      printFunc: dashboardViewer.printDashbaord,
      printDashbaord: dashboardViewer.printDashbaord,
      getUserDetailsOnDashboard: occupancy.getUserDetailsOnDashboard,
      exportDsbUserDetails: occupancy.exportDsbUserDetails,
    }
    return {
      controllers: widgets,
      baseController: new Widgets(host),
      variables: markupVariables,
      record: {
        ...MARKUP_HELPERS,
        ...{ _component_data, dash_input, dash_output, dash_setup },
        componentView: true,
        editDash: dashboardViewer.editDash,
        hideDsb: dashboardViewer.editDash,
        // A copy. Otherwise, code in a component's HTML could change the dashboard that the next save sends.
        get dashboardObj() {
          return deepCopy(dashboardViewer.dashboardObj)
        },
      },
      // A component's HTML can run these operations with the rights of whoever opens the dashboard. So include only the
      // writes that a component needs.
      operations,
      isReadOnlyCall,
    }
  }
}
