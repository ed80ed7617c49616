/*
 * Runs the screen of one log book: it loads the entries, and for a meter also the configuration,
 * which it can save, along with exchanging the meter and deleting or exporting entries. The
 * configuration comes first, because its `unit_no` decides for which unit the entries are
 * requested. Requests to the meter service pass through `callMeterService`, except that
 * `requestLogEntries` fetches the entries for both kinds of books. Writes go through `sendWrite`,
 * and the screen changes its state only after an accepted reply.
 */
import { formatToMinute } from '@/common/format/dates'
import { withQuery, type Query } from '@/common/http/address'
import { loadOrThrow } from '@/common/http/currentVersion'
import { hasNoError, getReplyMessage, UserFacingError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { request, type Method } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { toast } from '@/common/toast'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { Table } from '@/common/ui/lists/Table'
import { SITE_AND_USER_FIELDS } from '../api/context'
import { openNewTab } from '../api/windowRequests'
import type { PPMForm } from '../records/form'
import { parseLogEntries, MISSING_ADDRESS_REPLY, requestLogEntries } from './entries'
import {
  getMeterServiceAddress,
  createMeterConfig,
  getMeterServiceOptions,
  type LogEntry,
  type MeterServiceOptions,
  type MeterConfig,
  type MeterSettings,
} from './logBook'
import { createConfigBody, getOldMeterFinalReadings, createMeterChange, type MeterChange } from './meterRecords'

/**
 * `_ID` identifies the object in requests and replaces a missing flat number, while `uuid` is
 * saved as the meter number.
 */
export interface OpenBookProps {
  form: PPMForm
  object: { _ID: number; uuid: string }
}

/**
 * Null, `{}` and `[]` count as no data. A value that isn't an object counts if it is truthy.
 */
const hasData = ({ data }: ApiReply) => (typeof data === 'object' ? Object.keys(data ?? {}).length > 0 : Boolean(data))
/**
 * Stricter than `hasNoError`: a reply without an error but also without a record is not accepted
 * as saved.
 */
const isSavedReply = (reply: ApiReply) => hasNoError(reply) && hasData(reply)

/** The meter service returns its error messages in `metadata`. */
const getFailureReason = ({ metadata }: ApiReply) => metadata?.msg as string | undefined

/** One log book of an object: its entries and, for a meter, its configuration. */
export class OpenBookController extends Controller {
  view: 'view' | 'config' = 'view'
  /** Undefined if the entries are stored by the IoT service. */
  readonly meterServiceOptions?: MeterServiceOptions
  readonly config = this.addController(new LoadedRecord(this.requestMeterConfig, this.parseMeterConfig))
  /** Newest first. */
  readonly entries = this.addController(new LoadedRecord(this.requestLogEntries, this.parseLogEntries))
  /**
   * Reads the entries through a function, so the table gets the current list after a reload and an
   * empty one before the first load.
   */
  readonly table = this.addController(new Table(() => this.entries.value ?? []))

  constructor(private readonly props: OpenBookProps) {
    super()
    this.meterServiceOptions = getMeterServiceOptions(props.form)
  }

  override start(): void {
    void this.load()
  }

  /**
   * An empty `unit_no` falls back to the object's `_ID` too, because of `||`. The result can
   * change whenever the configuration is loaded or saved.
   */
  private get unit(): string | number {
    return this.config.value?.data?.unit_no || this.props.object._ID
  }

  /** Shows the settings first if the meter is not set up for this object yet. */
  async load(): Promise<void> {
    if (this.meterServiceOptions) {
      const config = await this.config.load()
      // Without the configuration the unit is unknown, and falling back to `_ID` could request the
      // readings of the wrong unit.
      if (!config) return
      if (!config.id) this.view = 'config'
    }
    await this.entries.load()
  }

  async openNewEntryDialog(): Promise<void> {
    const { form, object } = this.props
    if (await openDialog(() => import('./AddLog.vue'), { form, parentObj: object })) await this.entries.load()
  }

  /** Only the newest entry can be deleted, because the consumption of each entry is computed from the one before. */
  isDeletable(entry: LogEntry): boolean {
    // Compares by identity, so `entry` must be the object from the loaded list and not a copy. A
    // book without a delete address has no deletable entries.
    return Boolean(this.meterServiceOptions?.api?.delete) && entry === this.entries.value?.[0]
  }

  async deleteEntry(entry: LogEntry): Promise<void> {
    // Accepts a reply without data, unlike the saving methods, because nothing is read from the
    // reply to a deletion.
    const sendDelete = () =>
      this.callMeterService('POST', this.meterServiceOptions?.api?.delete, this.unit, { body: entry })
    if (await this.sendWrite('delete', sendDelete, { isAccepted: hasNoError, failureText: getFailureReason }))
      await this.entries.load()
  }

  /**
   * Loads the stored configuration again just before saving, so that the body takes its id, start
   * date and start values from there and not from what the screen loaded earlier. A refused save
   * leaves the configuration and the view as they were.
   */
  async saveMeterConfig(settings: MeterSettings): Promise<void> {
    const shownConfig = this.config.value!
    const mergeAndSaveConfig = async () => {
      const reply = await loadOrThrow(this.requestMeterConfig())
      const storedConfig = this.parseMeterConfig(reply)
      // The stored configuration could not be read. Saving now would replace it with a new one.
      if (shownConfig.id && !storedConfig.id) throw new UserFacingError(getReplyMessage(reply))
      // Passes the stored, the shown and the newly entered settings, so that a setting changed
      // elsewhere can be told from one changed here.
      const body = createConfigBody(
        storedConfig,
        mergeChanges(storedConfig.data!, shownConfig.data, settings),
        this.props.object,
      )
      // The id comes from the stored configuration: with an id the update address is used, without
      // one the save address. The address contains the new unit from the body, not the one still
      // shown.
      return this.callMeterService(
        'POST',
        this.meterServiceOptions?.config_api[body.id ? 'update' : 'save'],
        body.unit_no,
        {
          body,
        },
      )
    }
    const reply = await this.sendWrite('config', mergeAndSaveConfig, {
      isAccepted: isSavedReply,
      failureText: LANG.CONFIGURATIONS_NOT_SAVED,
    })
    if (!reply) return
    // Must be set before the entries are loaded, because `unit` reads it. After a change from flat
    // A-101 to B-101, the readings of A-101 would be requested otherwise.
    this.config.value = this.parseMeterConfig(reply)
    this.view = 'view'
    await this.entries.load()
  }

  /**
   * Loads the entries first, because the dialog starts with the newest reading as the old meter's
   * final one. An empty list is allowed and gives final readings of 0, but a failed load ends the
   * exchange.
   */
  async changeMeter(): Promise<void> {
    const entries = await this.entries.load()
    if (!entries) return
    const change = createMeterChange(this.config.value!, entries[0])
    if (!(await openDialog(() => import('./ChangeMeter.vue'), { change, onSave: this.saveMeterChange }))) return
    // Fetches the configuration of the new meter before the settings are shown, so that they don't
    // display the old one.
    await this.load()
    this.view = 'config'
  }

  exportEntries(): void {
    // The address is undefined if the book has no export address or if it lies outside the service
    // addresses.
    const address = getMeterServiceAddress(this.meterServiceOptions?.api?.export, this.unit)
    if (address) openNewTab(withQuery(address, { resource_id: this.props.object._ID, type: 'xlsx' }))
    else toast('error', LANG.UNEXPECTED_FAILURE)
  }

  /**
   * The dialog calls this to save and learns from the result whether the exchange was accepted.
   */
  private async saveMeterChange(change: MeterChange): Promise<boolean> {
    const sendMeterReplacement = async () => {
      // Reloads the readings, because another person may have added one while this dialog was open.
      const [latest] = getRowsOrThrow<LogEntry>(await loadOrThrow(this.requestLogEntries()))
      // The order of the spreads matters: the reloaded final readings replace those in `change`.
      // If the dialog opened with 48210 and the newest reading is now 48300, then 48300 is sent.
      const body = {
        ...change,
        ...getOldMeterFinalReadings(latest),
        meter_changed_date: formatToMinute(change.meter_changed_date),
        reading_start_date: formatToMinute(change.reading_start_date),
      }
      return this.callMeterService('POST', this.meterServiceOptions?.api?.change, change.unit_no ?? this.unit, { body })
    }
    return Boolean(
      await this.sendWrite('change', sendMeterReplacement, { isAccepted: isSavedReply, failureText: getFailureReason }),
    )
  }

  /** A reply without a record means that the meter is not set up yet, even if the service calls it an error. */
  private async requestMeterConfig(): Promise<ApiReply> {
    // Uses `_ID` and not `unit`, because the unit is only known from the configuration requested
    // here.
    const { _ID } = this.props.object
    const reply = await this.callMeterService('GET', this.meterServiceOptions?.config_api.get, _ID, {
      query: { resource_id: _ID },
    })
    // The status is overwritten so that a meter without a configuration loads as an empty one. A
    // missing address stays an error and is recognized by identity, so `callMeterService` must
    // return that very constant.
    return reply === MISSING_ADDRESS_REPLY ? reply : { ...reply, status: 'success' }
  }

  private parseMeterConfig(reply: ApiReply): MeterConfig {
    // Without data, the result has the initial settings of the book and no `id`, which `load`
    // takes as not set up.
    return createMeterConfig(this.meterServiceOptions!, hasData(reply) ? (reply.data as MeterConfig) : undefined)
  }

  private requestLogEntries(): Promise<ApiReply> {
    return requestLogEntries(this.props.form, this.props.object, this.unit)
  }

  private parseLogEntries(reply: ApiReply): LogEntry[] | undefined {
    return parseLogEntries(this.props.form, reply)
  }

  private async callMeterService(
    method: Method,
    template: string | undefined,
    unit: string | number,
    { query, body }: { query?: Query; body?: object } = {},
  ): Promise<ApiReply> {
    // Without a usable address nothing is sent. Otherwise the fields of `query` take precedence
    // over session fields of the same name.
    const address = getMeterServiceAddress(template, unit)
    return address
      ? request(method, address, { query: { ...SITE_AND_USER_FIELDS.session(), ...query }, body })
      : MISSING_ADDRESS_REPLY
  }
}
