import { AdminScreen } from '@/admin/shell/AdminScreen'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Catalogue } from '../dashboards/Catalogue'
import type { Id, Module, ModuleComponent } from '../dashboards/dashboardRecord'

/** A new component has no `id`. */
export type EditedComponent = Omit<ModuleComponent, 'id'> & { id?: Id }

export const isActiveVersion = ({ active }: EditedComponent) => Number(active) === 1

const sendComponent = (component: EditedComponent) => DataService.postRequest('moduleComponent', component)

/** Manages the components from which dashboards are built. */
export class ComponentController extends AdminScreen {
  showsTab: 'ComponentList' | 'ActiveList' = 'ComponentList'
  /** Filters the list by module. Empty for all modules. */
  moduleId: Id = ''
  /** The component whose versions are shown. */
  componentObj?: ModuleComponent
  readonly catalogue = this.addController(new Catalogue())
  readonly list = this.addController(
    new LoadedList<ModuleComponent>(() => DataService.getRequest('moduleComponents'), this.matchesFilters),
  )

  get componentList(): ModuleComponent[] {
    return this.list.rows
  }

  get activeList(): ModuleComponent[] {
    return this.componentList.filter(isActiveVersion)
  }

  get moduleList(): Module[] {
    return this.catalogue.modules
  }

  get componentDraft(): ModuleComponent[] {
    return this.versions.filter((version) => !isActiveVersion(version))
  }

  get iSselectedComponent(): ModuleComponent[] {
    return this.versions.filter(isActiveVersion)
  }

  /** All versions of `componentObj`. A component without a code has only one version. */
  private get versions(): ModuleComponent[] {
    const { id, code, module_id } = this.componentObj ?? {}
    return this.componentList.filter((one) =>
      code ? isSameId(one.code, code) && isSameId(one.module_id, module_id) : isSameId(one.id, id),
    )
  }

  override start(): void {
    void this.list.load()
    void this.getModule()
  }

  async getComponentList(): Promise<void> {
    await this.list.reload()
  }

  async getModule(): Promise<void> {
    await this.catalogue.getAllModuleAndComponent()
  }

  convertName(moduleId: Id | undefined): string {
    return this.moduleList.find(({ id }) => isSameId(id, moduleId))?.name ?? ''
  }

  checkDuplicateName(name: string): string {
    return this.componentList.some((listed) => listed.name === name) ? name : ''
  }

  filterModuleBasedComponent(moduleId: Id): void {
    this.moduleId = moduleId
    this.list.table.goToPage(1)
  }

  async componentWiseFilter(component: ModuleComponent): Promise<void> {
    this.componentObj = component
    await openDialog(() => import('./VersionsDialog.vue'), { screen: this })
  }

  async resetTemplateObj(): Promise<void> {
    await this.setComponentObj({ name: '', module_id: '', html: '' })
  }

  /** Opens a dialog that edits a copy of the component. */
  async setComponentObj(component: EditedComponent): Promise<void> {
    await openDialog(() => import('./ComponentDialog.vue'), { screen: this, component }, { size: 'lg' })
  }

  /** Stores a component. Keeps what colleagues have changed since the `original` was loaded. */
  async postComponent(component: EditedComponent, original: Partial<EditedComponent> = {}): Promise<boolean> {
    const { id, name, module_id, html } = component
    const isValid = validateForm([
      [!name, LANG.MISSING_VALUE, 'name'],
      [!module_id, LANG.MISSING_VALUE, 'module_id'],
      [!html, LANG.MISSING_VALUE, 'html'],
      [!id && this.checkDuplicateName(name), LANG.DUPLICATE_NAME_NOT_ACCEPTED, 'name'],
    ])
    const requestUpdate = async () =>
      sendComponent(
        mergeChanges<EditedComponent>(
          await this.list.loadCurrentVersion(component as ModuleComponent),
          original,
          component,
        ),
      )
    if (!isValid) return false
    return id
      ? this.saveAndReload('save', requestUpdate, LANG.COMPONENT_UPDATED)
      : this.saveAndReload('save', () => sendComponent(component), LANG.COMPONENT_SAVED)
  }

  async cloneComponent({ id, ...component }: EditedComponent): Promise<boolean> {
    const name = `${component.name}_Copy`
    if (!validateForm([[this.checkDuplicateName(name), insertValues(LANG.DUPLICATE_CLONE_NAME, { name })]]) || !id)
      return false
    return this.saveAndReload('clone', () => sendComponent({ ...component, name, active: 0 }), LANG.COMPONENT_CLONED)
  }

  /** Activates the component version with this id. */
  async selectedComponentMap(id: Id): Promise<void> {
    const request = () => DataService.postRequest('activeModuleComponent', { id, active: 1 })
    await this.saveAndReload(`map ${id}`, request, LANG.COMPONENT_MAPPED)
  }

  async deleteComponent({ id, name }: ModuleComponent): Promise<void> {
    await openPrompt({
      heading: insertValues(LANG.DELETE_COMPONENT_NAMED, { name }),
      lines: [insertValues(LANG.CONFIRM_DELETE_COMPONENT, { name })],
      okLabel: LANG.DELETE,
      isDangerous: true,
      onSave: () =>
        this.saveAndReload(`delete ${id}`, () => DataService.deleteRequest(encodedPath`moduleComponent?id=${id}`)),
    })
  }

  private matchesFilters(component: ModuleComponent): boolean {
    const matchesModule = this.moduleId === '' || isSameId(component.module_id, this.moduleId)
    return matchesModule && (this.showsTab === 'ComponentList' || isActiveVersion(component))
  }

  private async saveAndReload(name: string, request: () => Promise<unknown>, successText?: string): Promise<boolean> {
    if (!(await this.sendWrite(name, request, { successText }))) return false
    void this.getComponentList()
    return true
  }
}
