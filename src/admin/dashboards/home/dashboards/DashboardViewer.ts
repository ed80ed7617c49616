import { Controller } from '@/common/screen/Controller'
import type { Catalogue } from './Catalogue'
import { createComponentMarkup } from './componentMarkup'
import { compareByOrder, parseDashboard, type Dashboard, type DashboardComponent } from './dashboardRecord'
import { printAsPicture } from './printAsPicture'

export interface PlacedComponent {
  /** The component's index when the dashboard was last drawn. The names of its data and charts contain this index. */
  index: number
  component: DashboardComponent
  markup: string
}

/** The dashboard that is shown, or edited in the builder. */
export class DashboardViewer extends Controller {
  dashboardObj?: Dashboard
  editDash = false
  /** How often the dashboard was drawn. Each time, all components load their data again. */
  drawCount = 0

  constructor(private readonly catalogue: Catalogue) {
    super()
  }

  /**
   * The components in the order of the page. A component that is no longer in the catalogue isn't shown, but stays in
   * the dashboard's record.
   */
  get placedComponents(): PlacedComponent[] {
    const placedComponents = (this.dashboardObj?.components ?? []).flatMap((component, index) => {
      const catalogueComponent = this.catalogue.findComponent(component.id)
      return catalogueComponent ? { index, component, markup: createComponentMarkup(catalogueComponent, index) } : []
    })
    return placedComponents.sort((one, other) => compareByOrder(one.component, other.component))
  }

  /** Shows a copy, so that unsaved changes don't appear in the list of dashboards. */
  showDashboard(dashboard: Dashboard | undefined): void {
    this.setComponentsHtml(dashboard && parseDashboard(dashboard))
  }

  setComponentsHtml(dashboard: Dashboard | undefined): void {
    dashboard?.components?.sort(compareByOrder)
    this.dashboardObj = dashboard
    this.drawCount++
  }

  /** Prints the element with this id. The id "dashboard" means the whole dashboard. */
  async printDashbaord(id: string): Promise<void> {
    if (this.isPending('print')) return
    await this.getResultIfLatest('print', printAsPicture(id))
  }
}
