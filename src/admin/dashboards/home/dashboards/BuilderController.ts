import { toRaw } from 'vue'
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { closeViewOnBack } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import type { HomeView } from '../homeView'
import type { Catalogue } from './Catalogue'
import { parseDashboard, getSuccessText, type Dashboard, type Id, type ModuleComponent } from './dashboardRecord'
import type { DashboardsController } from './DashboardsController'
import type { DashboardViewer } from './DashboardViewer'

interface NewComponentForm {
  mod?: string
  comp?: Id
  societies?: { is: boolean; name: string; id: Id }[]
}

export const cloneNameChange = ({ id: _id, name = '', ...dashboard }: Dashboard): Dashboard => ({
  ...dashboard,
  name: insertValues(LANG.COPY_OF_NAMED, { name }),
  is_default: 0,
})

export const getLatestOrder = (dashboard?: Dashboard) => dashboard?.components?.length ?? 0

/** Edits the dashboard that `dashboardViewer` contains. Nothing is stored until the person presses Save. */
export class BuilderController extends Controller {
  form = { name: '', description: '' }
  _dash: NewComponentForm = {}
  /** If the person closes the builder without saving, `previousDashboard` is shown again. */
  private initialState?: { previousDashboard?: Dashboard; originalDashboard: Dashboard; content: string }

  constructor(
    readonly catalogue: Catalogue,
    readonly dashboardViewer: DashboardViewer,
    private readonly dashboards: DashboardsController,
    private readonly changeView: (view: HomeView) => void,
  ) {
    super()
  }

  get availableComponents(): ModuleComponent[] {
    return parseJsonList(this.catalogue.moduleComponentObj[this._dash.mod ?? '']?.module_components)
  }

  get isSaving(): boolean {
    return this.dashboards.isPending('save')
  }

  private get contentAsJson(): string {
    return JSON.stringify([this.form, this.dashboardViewer.dashboardObj])
  }

  override start(): void {
    const hasChanges = () => this.contentAsJson !== this.initialState?.content
    const isLocked = () => this.isSaving
    this.onEnd(closeViewOnBack(() => this.dashboardViewer.editDash, this.hideDsbRemoveBtn, { hasChanges, isLocked }))
  }

  addDashBoard(): void {
    this.editDashboard({})
  }

  editDsb(dashboard: Dashboard): void {
    this.editDashboard(parseDashboard(dashboard))
  }

  cloneDsb(dashboard: Dashboard): void {
    this.editDashboard(cloneNameChange(parseDashboard(dashboard)))
  }

  /** Closes the builder and discards unsaved changes. */
  hideDsbRemoveBtn(): void {
    this.dashboardViewer.editDash = false
    this.dashboards.open(this.initialState?.previousDashboard ?? this.dashboards.defaultDashboard)
  }

  chooseModule(mod: string): void {
    this._dash = { mod }
  }

  chooseComponent(comp: Id): void {
    this._dash.comp = comp
    this._dashSetSocieties()
  }

  /** Lists the societies for which the component may be added. At first, all of them are ticked. */
  _dashSetSocieties(): void {
    const sites = parseJsonList(this.catalogue.componentSites[this._dash.comp ?? ''])
    this._dash.societies = sites.map(({ id, name }) => ({ is: true, name, id }))
  }

  _dashGetSelectedSocieties(): string[] {
    return (this._dash.societies ?? []).flatMap(({ is, id }) => (is ? String(id) : []))
  }

  /**
   * Returns the new component's position. After a removal, another component can have a higher `order` and stay last.
   */
  addComponent(): number | undefined {
    const selectedComponent = this.availableComponents.find(({ id }) => isSameId(id, this._dash.comp))
    const societies = this._dashGetSelectedSocieties()
    if (!selectedComponent || !societies.length) {
      popupMsg({ info: selectedComponent ? LANG.NO_SOCIETY_SELECTED : LANG.SELECT_MODULE_AND_COMPONENT_FIRST })
      return undefined
    }
    const { html: _html, ...component } = deepCopy(selectedComponent)
    const dashboard = this.dashboardViewer.dashboardObj
    const newComponent = { ...component, societies, order: getLatestOrder(dashboard) }
    this.dashboardViewer.setComponentsHtml({
      ...dashboard,
      components: [...(dashboard?.components ?? []), newComponent],
    })
    this._dash = {}
    return this.dashboardViewer.placedComponents.findIndex(({ component }) => toRaw(component) === newComponent)
  }

  /** Called by a component's close icon. The icon's id is the component's index. */
  removeItem({ target }: { target: { id: Id } }): void {
    const { dashboardObj, editDash } = this.dashboardViewer
    if (!editDash) return
    const components = dashboardObj?.components?.filter((_, index) => !isSameId(index, target.id))
    if (components?.length !== getLatestOrder(dashboardObj))
      this.dashboardViewer.setComponentsHtml({ ...dashboardObj, components })
  }

  /** Moves a component to another position on the page. Its `index` stays the same, so nothing is loaded again. */
  moveComponent(oldPosition: number, newPosition: number): void {
    const placedComponents = [...this.dashboardViewer.placedComponents]
    if (!placedComponents[oldPosition] || !placedComponents[newPosition]) return
    placedComponents.splice(newPosition, 0, ...placedComponents.splice(oldPosition, 1))
    placedComponents.forEach(({ component }, order) => (component.order = order))
  }

  async saveDashboard(): Promise<void> {
    const { form, dashboardViewer } = this
    const isValid = validateForm([
      [!form.name && !form.description, LANG.MISSING_NAME_AND_DESCRIPTION, 'name'],
      [!dashboardViewer.dashboardObj?.components, LANG.MISSING_COMPONENTS],
    ])
    const dashboard = { ...dashboardViewer.dashboardObj, ...form }
    const save = () =>
      this.dashboards.updateDashboardComponent(dashboard, this.initialState?.originalDashboard, {
        successText: getSuccessText,
      })
    if (!isValid || !(await save())) return
    dashboardViewer.editDash = false
    dashboardViewer.showDashboard(undefined)
    this.changeView('customize')
    await this.dashboards.loadMyDefaultDashboard()
  }

  private editDashboard(dashboard: Dashboard): void {
    const { dashboardObj } = this.dashboardViewer
    this.form = { name: dashboard.name ?? '', description: dashboard.description ?? '' }
    this._dash = {}
    this.dashboardViewer.setComponentsHtml(dashboard)
    this.initialState = {
      previousDashboard: dashboardObj,
      originalDashboard: deepCopy({ ...dashboard, ...this.form }),
      content: this.contentAsJson,
    }
    this.dashboardViewer.editDash = true
    this.changeView('newhomepage')
  }
}
