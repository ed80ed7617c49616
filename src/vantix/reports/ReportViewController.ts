import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { findCurrentVersion } from '@/common/http/current'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { toast } from '@/common/toast'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { ReportService } from '../api/ReportService'
import { warningDelete } from '../frame/warningDelete'
import { type ByUuid, type Change } from '../records/node'
import type { CustomReport, DisplayParam, ReportComponent, Resource } from '../records/report'
import { RecordEditor } from '../viewer/RecordEditor'
import { isReady } from './components'
import { thisMonth } from './dsr'
import type { Template } from './ReportsViewController'
import { ResourceLists } from './ResourceLists'

export interface ReportViewProps {
  object: Template
  // Callbacks, not events: a save may be answered after the editor is gone, when it can no longer emit.
  onSaved?: (template: Template) => unknown
  onDeleted?: (template: Template) => unknown
}

/** A component has no id. Its kind and its number among those of that kind stand in, wherever it stands. */
type HeldComponent = ReportComponent & ByUuid

/** What two people change in different components lies side by side. */
type Held = Omit<Template, 'data'> & { data: HeldComponent[] }

const identified = (components: ReportComponent[]): HeldComponent[] =>
  components.map((component, at) => {
    const { disp_type } = component
    const before = components.slice(0, at).filter((other) => other.disp_type === disp_type)
    return { ...component, uuid: `${disp_type} ${before.length}` }
  })

const plain = (components: HeldComponent[]): ReportComponent[] => components.map(({ uuid, ...component }) => component)

const held = ({ data, ...template }: CustomReport): Held => ({
  ...template,
  uuid: String(template.id),
  data: identified(parseJsonList(data)),
})

const latest = (report: Held) =>
  findCurrentVersion<CustomReport>(report, ReportService.getReports(), ({ id }) => id).then(held)

/** The editor of a report template. Each change is saved at once. A component is named by its place. */
export class ReportViewController extends Controller {
  readonly editor: RecordEditor<Held>
  readonly resources = this.addController(new ResourceLists())
  readonly catalogue = this.addController(
    new LoadedRecord(() => ReportService.getAllDSRComponents(), getRowsIfList<ReportComponent>),
  )
  period = thisMonth()

  constructor(private readonly props: ReportViewProps) {
    super()
    this.editor = this.addController(new RecordEditor(held(props.object), this.write, this.stamp, latest))
  }

  override start(): void {
    this.resources.start()
    void this.catalogue.load()
  }

  get components(): HeldComponent[] {
    return this.editor.values.data
  }

  get isReady(): boolean {
    return this.components.every(isReady)
  }

  async addComponent(): Promise<void> {
    const entry = await openDialog(() => import('./SelectComponent.vue'), { catalogue: this.catalogue })
    if (entry) await this.editor.saveChange(({ data }) => ({ data: identified([...data, deepCopy(entry)]) }))
  }

  async removeComponent(at: number): Promise<void> {
    const { uuid } = this.components[at]!
    await this.editor.saveChange(({ data }) => {
      const rest = data.filter((component) => component.uuid !== uuid)
      if (rest.length === data.length) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      return { data: identified(rest) }
    })
  }

  async change(at: number, change: Partial<ReportComponent>): Promise<void> {
    await this.editor.save({ data: this.components.map((one, place) => (place === at ? { ...one, ...change } : one)) })
  }

  /** Without a change, the parameter is removed. */
  changeParam(at: number, key: string, change?: Partial<DisplayParam>): Promise<void> {
    const params = parseJsonList(this.components[at]?.display_params)
    const edited = (param: DisplayParam) => (change ? { ...param, ...change } : [])
    return this.change(at, { display_params: params.flatMap((param) => (param.key === key ? edited(param) : param)) })
  }

  async addResource(at: number, choice?: Choice): Promise<void> {
    const listed = this.resourcesOf(at)
    const isListed = listed.some(({ resource_no }) => isSameId(resource_no, choice?.value))
    if (
      !validateForm([
        [!choice, LANG.FIRST_SELECT],
        [isListed, LANG.RESOURCE_EXISTS],
      ])
    )
      return
    await this.setResources(at, [...listed, { name: choice!.label, resource_no: choice!.value }])
  }

  removeResource(at: number, { resource_no }: Resource): Promise<void> {
    return this.setResources(
      at,
      this.resourcesOf(at).filter((one) => one.resource_no !== resource_no),
    )
  }

  resourcesOf(at: number): Resource[] {
    return parseJsonList(this.components[at]?.option?.resources)
  }

  async deleteReport(): Promise<void> {
    const { template } = this
    const { uuid, ...report } = template
    if (!(await warningDelete({ Name: report.name }))) return
    if (await this.sendWrite('delete', () => ReportService.deleteReport(report))) this.props.onDeleted?.(template)
  }

  private setResources(at: number, resources: Resource[]): Promise<void> {
    return this.change(at, { option: { ...this.components[at]?.option, resources } })
  }

  /** As the service has it. */
  private get template(): Template {
    const { data, ...template } = this.editor.record
    return { ...template, data: plain(data) }
  }

  private stamp(): void {
    this.editor.record.updated_at = new Date().toISOString()
    this.props.onSaved?.(this.template)
  }

  private write({ uuid, data, ...change }: Change<Held>) {
    if (!this.isReady) toast('warning', LANG.COMPONENTS_NOT_YET_CONFIGURED)
    const { id, name } = this.editor.record
    const components = data && { data: plain(data) }
    return ReportService.saveReport({ id, name, ...(change as Partial<Template>), ...components })
  }
}
