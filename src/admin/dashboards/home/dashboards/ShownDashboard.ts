import { Controller } from '@/common/screen/Controller'
import type { Catalogue } from './Catalogue'
import { componentMarkup } from './componentMarkup'
import { byOrder, readDashboard, type Dashboard, type DashboardComponent } from './dashboard'
import { printAsPicture } from './printAsPicture'

export interface Piece {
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
  drawing = 0

  constructor(private readonly catalogue: Catalogue) {
    super()
  }

  /** In the order in which they stand. A component that the catalogue has lost stays in the record, and draws nothing. */
  get pieces(): Piece[] {
    const pieces = (this.dashboardObj?.components ?? []).flatMap((component, index) => {
      const listed = this.catalogue.find(component.id)
      return listed ? { index, component, markup: componentMarkup(listed, index) } : []
    })
    return pieces.sort((one, other) => byOrder(one.component, other.component))
  }

  /** It is shown as a copy, so that what is changed here never looks saved in a list. */
  showDashboard(dashboard: Dashboard | undefined): void {
    this.setComponentsHtml(dashboard && readDashboard(dashboard))
  }

  setComponentsHtml(dashboard: Dashboard | undefined): void {
    dashboard?.components?.sort(byOrder)
    this.dashboardObj = dashboard
    this.drawing++
  }

  /** Prints the element with this id: "dashboard", or one in a component's markup. */
  async printDashbaord(id: string): Promise<void> {
    if (this.isPending('print')) return
    await this.latestResult('print', printAsPicture(id))
  }
}
