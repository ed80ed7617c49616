import { Controller } from '@/common/screen/Controller'
import type { Catalogue } from './Catalogue'
import { createComponentMarkup } from './componentMarkup'
import { compareOrder, parseDashboard, type Dashboard, type DashboardComponent } from './dashboard'
import { printAsPicture } from './printAsPicture'

export interface PlacedComponent {
  /** Its position when the dashboard was last drawn. Its markup, records and charts are named by it. */
  index: number
  component: DashboardComponent
  markup: string
}

/** The dashboard that is on view, or in the builder. */
export class ShownDashboard extends Controller {
  dashboardObj?: Dashboard
  editDash = false
  /** Counts how often it was drawn anew. Each time, every component starts again from its first call. */
  drawCount = 0

  constructor(private readonly catalogue: Catalogue) {
    super()
  }

  /** In the order in which they stand. A component that the catalogue has lost stays in the record, and draws nothing. */
  get placedComponents(): PlacedComponent[] {
    const placedComponents = (this.dashboardObj?.components ?? []).flatMap((component, index) => {
      const catalogueComponent = this.catalogue.findComponent(component.id)
      return catalogueComponent ? { index, component, markup: createComponentMarkup(catalogueComponent, index) } : []
    })
    return placedComponents.sort((one, other) => compareOrder(one.component, other.component))
  }

  /** It is shown as a copy, so that what is changed here never looks saved in a list. */
  showDashboard(dashboard: Dashboard | undefined): void {
    this.setComponentsHtml(dashboard && parseDashboard(dashboard))
  }

  setComponentsHtml(dashboard: Dashboard | undefined): void {
    dashboard?.components?.sort(compareOrder)
    this.dashboardObj = dashboard
    this.drawCount++
  }

  /** Prints the element with this id: "dashboard", or one in a component's markup. */
  async printDashbaord(id: string): Promise<void> {
    if (this.isPending('print')) return
    await this.latestResult('print', printAsPicture(id))
  }
}
