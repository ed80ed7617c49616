import { addYearMonth } from '@/common/format/calendarDays'
import { formatToMinute } from '@/common/format/dates'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller, type SendOptions } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { exportList } from '@/common/ui/lists/exportList'
import { Table } from '@/common/ui/lists/Table'
import { PPMIotService, type DataPoint, type WriteCount } from '@/vantix/api/PPMIotService'
import type { FieldHost } from '@/vantix/forms/fieldHost'
import type { Values } from '@/vantix/forms/fieldValues'
import { loadLocations } from '@/vantix/frame/loadSite'
import { site } from '@/vantix/frame/siteCaches'
import { FORM_TYPE } from '@/vantix/records/constants'
import type { PPMField } from '@/vantix/records/form'
import { toDraft, createDraft, createDataPointBody, createPointColumns, type PointDraft } from './points'

export interface IotHistoryProps {
  /** The object that has the field, such as an asset. */
  device: { _ID: number }
  field: PPMField
}

/** The IoT service stores the fields of all kinds of objects under this type. */
const OBJECT_TYPE = 'ASSET'
const DAY_MS = 86_400_000

/** The IoT service returns "success" even if it changed nothing, so only the count shows whether a write worked. */
const WRITE_OPTIONS: SendOptions<ApiReply<WriteCount>> = {
  isAccepted: ({ data }) => Number(data?.success) > 0,
  failureText: (reply) => (isSuccess(reply) ? LANG.NOT_ACCEPTED : undefined),
}

/** The history of one field of a record, such as an asset. Each recorded value is called a point. */
export class IotHistoryController extends Controller implements FieldHost {
  readonly formType = FORM_TYPE.ASSET
  /** Always allowed, because only people who may edit the object can open its history. */
  readonly permissions = { create: true, update: true }
  readonly filters = {
    from: formatToMinute(addYearMonth(new Date(), 0, -1)),
    to: formatToMinute(Date.now() + DAY_MS),
    limit: '50',
  }
  readonly points = this.addController(new LoadedRecord(this.requestDataPoints, getRowsIfList<DataPoint>))
  readonly table = this.addController(new Table(() => this.points.value ?? []))
  /** The point that is being added or corrected. Undefined while the form is hidden. */
  draft?: PointDraft

  constructor(private readonly props: IotHistoryProps) {
    super()
  }

  override start(): void {
    void this.points.load()
    // A point only contains the uuid of a location, so the locations are needed to show its name.
    if (this.props.field.type === 'select_location' && !site.locations) void loadLocations()
  }

  /** Only numbers have a chart, and only they can be added by hand. */
  get isNumeric(): boolean {
    return ['number', 'currency'].includes(this.props.field.type)
  }

  get columns() {
    return createPointColumns(this.props.field, this.table.getRows())
  }

  get values(): Values {
    return { [this.props.field.name]: this.draft?.value }
  }

  onBlur(_: string, value: unknown): void {
    if (this.draft) this.draft.value = value
  }

  toggleForm(): void {
    this.draft = this.draft ? undefined : createDraft()
  }

  /** Empties the form. If the field isn't a number, the form is hidden, because such values can't be added. */
  resetDraft(): void {
    this.draft = this.isNumeric ? createDraft() : undefined
  }

  editPoint(point: DataPoint): void {
    this.draft = toDraft(point, this.props.field)
  }

  async savePoint(): Promise<void> {
    const { device, field } = this.props
    const { draft } = this
    const point = createDataPointBody(draft!, field)
    const sendPoints = point._ID ? PPMIotService.updateDatas : PPMIotService.addDatas
    if (
      !(await this.sendWrite(
        'save',
        () => sendPoints({ type: OBJECT_TYPE, device: device._ID, data: [point] }),
        WRITE_OPTIONS,
      ))
    )
      return
    if (this.draft === draft) this.draft = undefined
    await this.points.load()
  }

  async deletePoint({ _ID }: DataPoint): Promise<void> {
    if (
      !(await this.sendWrite(
        `delete ${_ID}`,
        () => PPMIotService.deleteDatas({ type: OBJECT_TYPE, ids: [_ID] }),
        WRITE_OPTIONS,
      ))
    )
      return
    this.points.value = this.points.value?.filter((point) => point._ID !== _ID)
    if (this.draft?.point?._ID === _ID) this.draft = undefined
  }

  download(): Promise<void> {
    const title = insertValues(LANG.HISTORY_NAMED, { name: this.props.field.col_name })
    return exportList('csv', { title, columns: this.columns, rows: this.table.matchingRows })
  }

  private requestDataPoints() {
    const { device, field } = this.props
    return PPMIotService.getData({
      type: OBJECT_TYPE,
      device: device._ID,
      fields: [field.id, 'tp'],
      ...this.filters,
      page: 1,
    })
  }
}
