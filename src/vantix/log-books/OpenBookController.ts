import { formatToMinute } from '@/common/format/dates'
import { withQuery, type Query } from '@/common/http/address'
import { readBeforeWrite } from '@/common/http/current'
import { isNoError, getReplyMessage, RefusedError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { request, type Method } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { LoadedRecord } from '@/common/screen/Loaded'
import { toast } from '@/common/toast'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Table } from '@/common/ui/lists/Table'
import { CONTEXT } from '../api/context'
import { openNewTab } from '../api/newWindow'
import type { PPMForm } from '../records/form'
import { entriesIn, NO_ADDRESS, requestEntries } from './entries'
import {
  bookAddress,
  configOf,
  meterBookOf,
  type Entry,
  type MeterBook,
  type MeterConfig,
  type MeterSettings,
} from './logBook'
import { configRecord, lastReadings, newMeterChange, type MeterChange } from './meterRecords'

export interface OpenBookProps {
  form: PPMForm
  object: { _ID: number; uuid: string }
}

const hasData = ({ data }: ApiReply) => (typeof data === 'object' ? Object.keys(data ?? {}).length > 0 : Boolean(data))
const isStored = (reply: ApiReply) => isNoError(reply) && hasData(reply)

/** The meter service gives its reasons in `metadata`. */
const reasonOf = ({ metadata }: ApiReply) => metadata?.msg as string | undefined

/** One log book of one object: its entries and, where it is a meter's, its configuration. */
export class OpenBookController extends Controller {
  view: 'view' | 'config' = 'view'
  /** Undefined for an IoT book. */
  readonly meter?: MeterBook
  readonly config = this.addController(new LoadedRecord(this.requestConfig, this.configIn))
  /** Newest first. */
  readonly entries = this.addController(new LoadedRecord(this.requestEntries, this.entriesIn))
  readonly table = this.addController(new Table(() => this.entries.value ?? []))

  constructor(private readonly props: OpenBookProps) {
    super()
    this.meter = meterBookOf(props.form)
  }

  override start(): void {
    void this.load()
  }

  private get unit(): string | number {
    return this.config.value?.data?.unit_no || this.props.object._ID
  }

  /** A meter that is not set up for the object yet opens on its set-up. */
  async load(): Promise<void> {
    if (this.meter) {
      const config = await this.config.load()
      if (!config) return
      if (!config.id) this.view = 'config'
    }
    await this.entries.load()
  }

  async addEntry(): Promise<void> {
    const { form, object } = this.props
    if (await openDialog(() => import('./AddLog.vue'), { form, parentObj: object })) await this.entries.load()
  }

  /** Each consumption is counted from the entry before, so only the newest may go. */
  isDeletable(entry: Entry): boolean {
    return Boolean(this.meter?.api?.delete) && entry === this.entries.value?.[0]
  }

  async deleteEntry(entry: Entry): Promise<void> {
    const post = () => this.call('POST', this.meter?.api?.delete, this.unit, { body: entry })
    if (await this.sendWrite('delete', post, { isAccepted: isNoError, failureText: reasonOf }))
      await this.entries.load()
  }

  async saveConfig(settings: MeterSettings): Promise<void> {
    const shown = this.config.value!
    const post = async () => {
      const reply = await readBeforeWrite(this.requestConfig())
      const now = this.configIn(reply)
      // What is set up must not be replaced by a new record.
      if (shown.id && !now.id) throw new RefusedError(getReplyMessage(reply))
      const body = configRecord(now, mergeChanges(now.data!, shown.data, settings), this.props.object)
      return this.call('POST', this.meter?.config_api[body.id ? 'update' : 'save'], body.unit_no, { body })
    }
    const reply = await this.sendWrite('config', post, {
      isAccepted: isStored,
      failureText: LANG.CONFIGURATIONS_NOT_SAVED,
    })
    if (!reply) return
    this.config.value = this.configIn(reply)
    this.view = 'view'
    await this.entries.load()
  }

  async changeMeter(): Promise<void> {
    const entries = await this.entries.load()
    if (!entries) return
    const change = newMeterChange(this.config.value!, entries[0])
    if (!(await openDialog(() => import('./ChangeMeter.vue'), { change, onSave: this.saveChange }))) return
    await this.load()
    this.view = 'config'
  }

  exportEntries(): void {
    const address = bookAddress(this.meter?.api?.export, this.unit)
    if (address) openNewTab(withQuery(address, { resource_id: this.props.object._ID, type: 'xlsx' }))
    else toast('error', LANG.UNEXPECTED_FAILURE)
  }

  private async saveChange(change: MeterChange): Promise<boolean> {
    const post = async () => {
      // Somebody may have taken a reading while the new meter's were typed.
      const [latest] = getRowsOrThrow<Entry>(await readBeforeWrite(this.requestEntries()))
      const body = {
        ...change,
        ...lastReadings(latest),
        meter_changed_date: formatToMinute(change.meter_changed_date),
        reading_start_date: formatToMinute(change.reading_start_date),
      }
      return this.call('POST', this.meter?.api?.change, change.unit_no ?? this.unit, { body })
    }
    return Boolean(await this.sendWrite('change', post, { isAccepted: isStored, failureText: reasonOf }))
  }

  /** A reply without a record says that the meter is not set up yet, in whatever words. */
  private async requestConfig(): Promise<ApiReply> {
    const { _ID } = this.props.object
    const reply = await this.call('GET', this.meter?.config_api.get, _ID, { query: { resource_id: _ID } })
    return reply === NO_ADDRESS ? reply : { ...reply, status: 'success' }
  }

  private configIn(reply: ApiReply): MeterConfig {
    return configOf(this.meter!, hasData(reply) ? (reply.data as MeterConfig) : undefined)
  }

  private requestEntries(): Promise<ApiReply> {
    return requestEntries(this.props.form, this.props.object, this.unit)
  }

  private entriesIn(reply: ApiReply): Entry[] | undefined {
    return entriesIn(this.props.form, reply)
  }

  private async call(
    method: Method,
    template: string | undefined,
    unit: string | number,
    { query, body }: { query?: Query; body?: object } = {},
  ): Promise<ApiReply> {
    const address = bookAddress(template, unit)
    return address ? request(method, address, { query: { ...CONTEXT.session(), ...query }, body }) : NO_ADDRESS
  }
}
