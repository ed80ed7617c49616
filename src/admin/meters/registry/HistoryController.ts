import { formatDate } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { getMeterTypeName, type MeterKey } from '../meterRecord'
import { formatReading } from '../readingRecord'
import { getMeterRefusalReason, addFieldsToRows } from '../meterReplies'
import { UnitMeterService } from '../UnitMeterService'

const [DELETED, LATEST_CHANGE, EARLIER_CHANGE] = [-1, 0, 1] as const

const CHANGE_STATUS_BADGES = {
  [DELETED]: { text: LANG.DELETED, tone: 'error' },
  [LATEST_CHANGE]: { text: LANG.LATEST_CHANGE, tone: undefined },
  [EARLIER_CHANGE]: { text: LANG.EARLIER_CHANGE, tone: 'success' },
} as const

type Register = `${'grid' | 'dg'}_${'start' | 'end'}`

export interface MeterChange extends Partial<Record<Register, Amount>> {
  id: number
  unit_no?: string
  meter_no?: string | null
  meter_change_date?: string | null
  reading_start_date?: string | null
  meter_type: number
  status: keyof typeof CHANGE_STATUS_BADGES
}

const createColumn = (key: keyof MeterChange, label: string, format = (value: Amount) => String(value ?? '')) =>
  ({ key, label, text: (row) => format(row[key]) || '-' }) satisfies Column<MeterChange>

const COLUMNS: Column<MeterChange>[] = [
  createColumn('unit_no', LANG.UNIT_NO),
  createColumn('meter_no', LANG.METER_NO),
  createColumn('grid_start', LANG.GRID_START, formatReading),
  createColumn('dg_start', LANG.DG_START, formatReading),
  createColumn('grid_end', LANG.GRID_END, formatReading),
  createColumn('dg_end', LANG.DG_END, formatReading),
  createColumn('meter_change_date', LANG.METER_CHANGE_DATE, formatDate),
  createColumn('reading_start_date', LANG.READING_START_DATE, formatDate),
  {
    key: 'status',
    label: LANG.STATUS,
    text: (row) => CHANGE_STATUS_BADGES[row.status].text,
    tone: (row) => CHANGE_STATUS_BADGES[row.status].tone,
  },
]

const HISTORY_FILTERS = {
  status: {
    type: 'choice',
    label: LANG.STATUS,
    placeholder: LANG.ALL,
    choices: [{ value: DELETED, label: LANG.DELETED }],
  },
} as const

const getHistoryData = async (meter: MeterKey) =>
  addFieldsToRows(await UnitMeterService.loadMeterChanges(meter), (index) => ({
    meter_type: meter.METER_NO_TYPE,
    status: index ? EARLIER_CHANGE : LATEST_CHANGE,
  }))

const getDeletedHistoryData = async (meter: MeterKey) =>
  addFieldsToRows(await UnitMeterService.loadDeletedMeterChanges(meter), () => ({
    meter_type: meter.METER_NO_TYPE,
    status: DELETED,
  }))

/** Shows how a unit's meters were replaced. Only the latest change can be deleted. */
export class HistoryController extends Controller {
  constructor(private readonly onChangeDeleted: () => unknown) {
    super()
  }

  async openHistoryModal({ unit_no, METER_NO_TYPE }: MeterKey): Promise<void> {
    await showPagedTable<MeterChange, typeof HISTORY_FILTERS>({
      heading: `${LANG.METER_CHANGED_HISTORY} | ${getMeterTypeName(METER_NO_TYPE)}`,
      columns: COLUMNS,
      filters: HISTORY_FILTERS,
      isLoadedWhole: true,
      load: ({ status }) => (status === DELETED ? getDeletedHistoryData : getHistoryData)({ unit_no, METER_NO_TYPE }),
      action: {
        label: insertValues(LANG.DELETE_NAMED, { name: LANG.METER_CHANGE }),
        isOffered: ({ status }) => status === LATEST_CHANGE,
        run: this.deleteHistory,
      },
    })
  }

  private async deleteHistory({ id, unit_no, meter_no, meter_type }: MeterChange): Promise<boolean> {
    const description = [unit_no, meter_no].filter(Boolean).join(', ')
    const lines = [description, LANG.METER_CHANGE_DELETE_WARNING, `${LANG.DO_YOU_REALLY_WANT_TO_DELETE}?`]
    if (!(await openPrompt({ heading: LANG.TITLE_WAR, lines, okLabel: LANG.DELETE, isDangerous: true }))) return false
    const path = DataService.societyPath(encodedPath`meterhistory/${id}`)
    const request = () => DataService.deleteMeterRequest(path, { METER_NO_TYPE: meter_type })
    if (!(await this.sendWrite(`delete ${id}`, request, { failureText: getMeterRefusalReason }))) return false
    this.onChangeDeleted()
    return true
  }
}
