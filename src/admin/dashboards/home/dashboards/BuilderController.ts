import { toRaw } from 'vue'
import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import { closeOnBack } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import type { HomeView } from '../homeView'
import type { Catalogue } from './Catalogue'
import { readDashboard, saved, type Dashboard, type Id, type ModuleComponent } from './dashboard'
import type { DashboardsController } from './DashboardsController'
import type { ShownDashboard } from './ShownDashboard'

interface AddPanel {
  mod?: string
  comp?: Id
  societies?: { is: boolean; name: string; id: Id }[]
}

export const cloneNameChange = ({ id: _id, name = '', ...dashboard }: Dashboard): Dashboard => ({
  ...dashboard,
  name: fill(LANG.COPY_OF_NAMED, { name }),
  is_default: 0,
})

export const getLatestOrder = (dashboard?: Dashboard) => dashboard?.components?.length ?? 0

/** Composes the dashboard that `shown` draws. Nothing is stored before Save. */
export class BuilderController extends Controller {
  form = { name: '', description: '' }
  _dash: AddPanel = {}
  /** Where Cancel leads, and what there was to begin with. */
  private before?: { dashboard?: Dashboard; opened: Dashboard; content: string }

  constructor(
    readonly catalogue: Catalogue,
    readonly shown: ShownDashboard,
    private readonly dashboards: DashboardsController,
    private readonly changeView: (view: HomeView) => void,
  ) {
    super()
  }

  get offered(): ModuleComponent[] {
    return parseJsonList(this.catalogue.moduleComponentObj[this._dash.mod ?? '']?.module_components)
  }

  get isSaving(): boolean {
    return this.dashboards.isPending('save')
  }

  private get content(): string {
    return JSON.stringify([this.form, this.shown.dashboardObj])
  }

  override start(): void {
    const changed = () => this.content !== this.before?.content
    const locked = () => this.isSaving
    this.onEnd(closeOnBack(() => this.shown.editDash, this.hideDsbRemoveBtn, { hasChanges: changed, isLocked: locked }))
  }

  addDashBoard(): void {
    this.editDashboard({})
  }

  editDsb(dashboard: Dashboard): void {
    this.editDashboard(readDashboard(dashboard))
  }

  cloneDsb(dashboard: Dashboard): void {
    this.editDashboard(cloneNameChange(readDashboard(dashboard)))
  }

  /** Closes the builder, and drops what was not saved. */
  hideDsbRemoveBtn(): void {
    this.shown.editDash = false
    this.dashboards.open(this.before?.dashboard ?? this.dashboards.defaultDashboard)
  }

  chooseModule(mod: string): void {
    this._dash = { mod }
  }

  chooseComponent(comp: Id): void {
    this._dash.comp = comp
    this._dashSetSocieties()
  }

  /** Every society for which the component may be added starts ticked. */
  _dashSetSocieties(): void {
    const sites = parseJsonList(this.catalogue.componentSites[this._dash.comp ?? ''])
    this._dash.societies = sites.map(({ id, name }) => ({ is: true, name, id }))
  }

  _dashGetSelectedSocieties(): string[] {
    return (this._dash.societies ?? []).flatMap(({ is, id }) => (is ? String(id) : []))
  }

  /** Answers its place among those on view, which after removals need not be the last. */
  addComponent(): number | undefined {
    const chosen = this.offered.find(({ id }) => isSameId(id, this._dash.comp))
    const societies = this._dashGetSelectedSocieties()
    if (!chosen || !societies.length) {
      popupMsg({ info: chosen ? LANG.NO_SOCIETY_SELECTED : LANG.SELECT_MODULE_AND_COMPONENT_FIRST })
      return undefined
    }
    const { html: _html, ...component } = deepCopy(chosen)
    const dashboard = this.shown.dashboardObj
    const added = { ...component, societies, order: getLatestOrder(dashboard) }
    this.shown.setComponentsHtml({ ...dashboard, components: [...(dashboard?.components ?? []), added] })
    this._dash = {}
    return this.shown.pieces.findIndex(({ component }) => toRaw(component) === added)
  }

  /** The id of a component's close icon is that component's position. */
  removeItem({ target }: { target: { id: Id } }): void {
    const { dashboardObj, editDash } = this.shown
    if (!editDash) return
    const components = dashboardObj?.components?.filter((_, index) => !isSameId(index, target.id))
    if (components?.length !== getLatestOrder(dashboardObj))
      this.shown.setComponentsHtml({ ...dashboardObj, components })
  }

  /** From one place among those on view to another. Nothing starts again: each keeps its `index`. */
  move(from: number, to: number): void {
    const pieces = [...this.shown.pieces]
    if (!pieces[from] || !pieces[to]) return
    pieces.splice(to, 0, ...pieces.splice(from, 1))
    pieces.forEach(({ component }, order) => (component.order = order))
  }

  async saveDashboard(): Promise<void> {
    const { form, shown } = this
    const isSound = validateForm([
      [!form.name && !form.description, LANG.MISSING_NAME_AND_DESCRIPTION, 'name'],
      [!shown.dashboardObj?.components, LANG.MISSING_COMPONENTS],
    ])
    const dashboard = { ...shown.dashboardObj, ...form }
    const save = () => this.dashboards.updateDashboardComponent(dashboard, this.before?.opened, { successText: saved })
    if (!isSound || !(await save())) return
    shown.editDash = false
    shown.showDashboard(undefined)
    this.changeView('customize')
    await this.dashboards.loadMyDefaultDashboard()
  }

  private editDashboard(dashboard: Dashboard): void {
    const { dashboardObj } = this.shown
    this.form = { name: dashboard.name ?? '', description: dashboard.description ?? '' }
    this._dash = {}
    this.shown.setComponentsHtml(dashboard)
    this.before = { dashboard: dashboardObj, opened: deepCopy({ ...dashboard, ...this.form }), content: this.content }
    this.shown.editDash = true
    this.changeView('newhomepage')
  }
}
