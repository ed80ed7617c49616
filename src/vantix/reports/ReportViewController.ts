import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { toast } from '@/common/toast'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { ReportService } from '../api/ReportService'
import { warningDelete } from '../frame/warningDelete'
import { type WithUuid, type Change } from '../records/node'
import type { CustomReport, DisplayParam, ReportComponent, Resource } from '../records/report'
import { RecordEditor } from '../viewer/RecordEditor'
import { isComponentComplete } from './componentSettings'
import { getCurrentMonth } from './dsr'
import type { Template } from './ReportsViewController'
import { ResourceLists } from './ResourceLists'

export interface ReportViewProps {
  object: Template
  // Callbacks instead of events, because a viewer that was closed during a save can't emit events.
  onSaved?: (template: Template) => unknown
  onDeleted?: (template: Template) => unknown
}

/**
 * A component with an id, because the service gives it none. The id consists of the type and a number, which counts the
 * components of that type. So it stays the same when components of other types are added or removed.
 */
type EditedComponent = ReportComponent & WithUuid

/** A template whose components have ids, so that changes by two people to different components can be merged. */
type EditedTemplate = Omit<Template, 'data'> & { data: EditedComponent[] }

const addComponentIds = (components: ReportComponent[]): EditedComponent[] =>
  components.map((component, at) => {
    const { disp_type } = component
    const earlierOfType = components.slice(0, at).filter((other) => other.disp_type === disp_type)
    return { ...component, uuid: `${disp_type} ${earlierOfType.length}` }
  })

const removeComponentIds = (components: EditedComponent[]): ReportComponent[] =>
  components.map(({ uuid, ...component }) => component)

const toEditedTemplate = ({ data, ...template }: CustomReport): EditedTemplate => ({
  ...template,
  uuid: String(template.id),
  data: addComponentIds(parseJsonList(data)),
})

const loadCurrentReport = (report: EditedTemplate) =>
  findCurrentVersion<CustomReport>(report, ReportService.getReports(), ({ id }) => id).then(toEditedTemplate)

/** Edits a report template. Each change is saved immediately. The parameter `at` is the position of a component. */
export class ReportViewController extends Controller {
  readonly editor: RecordEditor<EditedTemplate>
  readonly resources = this.addController(new ResourceLists())
  readonly catalogue = this.addController(
    new LoadedRecord(() => ReportService.getAllDSRComponents(), getRowsIfList<ReportComponent>),
  )
  period = getCurrentMonth()

  constructor(private readonly props: ReportViewProps) {
    super()
    this.editor = this.addController(
      new RecordEditor(toEditedTemplate(props.object), this.sendChange, this.onEditorSaved, loadCurrentReport),
    )
  }

  override start(): void {
    this.resources.start()
    void this.catalogue.load()
  }

  get components(): EditedComponent[] {
    return this.editor.values.data
  }

  get isComplete(): boolean {
    return this.components.every(isComponentComplete)
  }

  async addComponent(): Promise<void> {
    const component = await openDialog(() => import('./SelectComponent.vue'), { catalogue: this.catalogue })
    if (component)
      await this.editor.saveThenShowEdits(({ data }) => ({ data: addComponentIds([...data, deepCopy(component)]) }))
  }

  async removeComponent(at: number): Promise<void> {
    const { uuid } = this.components[at]!
    await this.editor.saveThenShowEdits(({ data }) => {
      const remaining = data.filter((component) => component.uuid !== uuid)
      if (remaining.length === data.length) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      return { data: addComponentIds(remaining) }
    })
  }

  async changeComponent(at: number, change: Partial<ReportComponent>): Promise<void> {
    await this.editor.save({
      data: this.components.map((component, index) => (index === at ? { ...component, ...change } : component)),
    })
  }

  changeOrRemoveParam(at: number, key: string, change?: Partial<DisplayParam>): Promise<void> {
    const params = parseJsonList(this.components[at]?.display_params)
    const editParam = (param: DisplayParam) => (change ? { ...param, ...change } : [])
    return this.changeComponent(at, {
      display_params: params.flatMap((param) => (param.key === key ? editParam(param) : param)),
    })
  }

  async addResource(at: number, choice?: Choice): Promise<void> {
    const resources = this.getResources(at)
    const isListed = resources.some(({ resource_no }) => isSameId(resource_no, choice?.value))
    if (
      !validateForm([
        [!choice, LANG.FIRST_SELECT],
        [isListed, LANG.RESOURCE_EXISTS],
      ])
    )
      return
    await this.saveResources(at, [...resources, { name: choice!.label, resource_no: choice!.value }])
  }

  removeResource(at: number, { resource_no }: Resource): Promise<void> {
    return this.saveResources(
      at,
      this.getResources(at).filter((resource) => resource.resource_no !== resource_no),
    )
  }

  getResources(at: number): Resource[] {
    return parseJsonList(this.components[at]?.option?.resources)
  }

  async deleteReport(): Promise<void> {
    const { template } = this
    const { uuid, ...report } = template
    if (!(await warningDelete({ Name: report.name }))) return
    if (await this.sendWrite('delete', () => ReportService.deleteReport(report))) this.props.onDeleted?.(template)
  }

  private saveResources(at: number, resources: Resource[]): Promise<void> {
    return this.changeComponent(at, { option: { ...this.components[at]?.option, resources } })
  }

  /** The template as the service stores it, without the ids of the components. */
  private get template(): Template {
    const { data, ...template } = this.editor.record
    return { ...template, data: removeComponentIds(data) }
  }

  private onEditorSaved(): void {
    this.editor.record.updated_at = new Date().toISOString()
    this.props.onSaved?.(this.template)
  }

  private sendChange({ uuid, data, ...change }: Change<EditedTemplate>) {
    if (!this.isComplete) toast('warning', LANG.COMPONENTS_NOT_YET_CONFIGURED)
    const { id, name } = this.editor.record
    const components = data && { data: removeComponentIds(data) }
    return ReportService.saveReport({ id, name, ...(change as Partial<Template>), ...components })
  }
}
