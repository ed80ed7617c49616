// Shows the records from which a widget's number was calculated.
import { formatServerDate, type DateValue } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { settings } from '@/common/settings'
import type { Tone } from '@/common/toast'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { popupMsg } from '@/common/ui/messages'
import { openPopupWindow } from '@/common/ui/windows'

export type Row = Record<string, unknown>

/** A column: field, label, text for a missing value, and format. Dashboard components use these short names. */
export interface KeyLabel {
  k: string
  l: string
  d?: string
  f?: 'date'
}

interface ListDialogOptions {
  heading: string
  key_label: readonly KeyLabel[]
  data: readonly Row[]
  /** The field that is shown in colour, and the colour for each value. */
  status?: { key: string; tones: Record<string, Tone> }
  action?: { label: string; run: (row: Row) => void }
}

function openListDialog({ heading, key_label, data, status, action }: ListDialogOptions): void {
  const columns = key_label.map(({ k, l, d = '-', f }): Column<Row> => ({
    key: k,
    label: l,
    text: (row) => (f === 'date' ? formatServerDate(row[k] as DateValue) : String(row[k] ?? '')) || d,
    isOneLine: f === 'date',
    tone: k === status?.key ? (row) => status.tones[String(row[k])] : undefined,
  }))
  void showPagedTable({
    heading,
    columns,
    action,
    isLoadedWhole: true,
    load: async () => ({ data, count: data.length }),
  })
}

export const showNoDataMessage = () => popupMsg({ info: LANG.NO_WIDGET_DATA })

/** Opens a work order in the maintenance module. Some lists contain its number as `Sq`, others as `sq`. */
export function dispWorkOrder({ Sq, sq }: Row): void {
  openPopupWindow(settings.PPM_UI_URI + encodedPath`#!/site/${getSignedInUser().societyId}/wo/${String(Sq ?? sq)}`)
}

/** `action` is the name of an action, because stored HTML can't pass a function. */
export function openAssetData(heading: string, data?: Row[], columns?: KeyLabel[], action?: string): void {
  if (!Array.isArray(data) || !data.length) return showNoDataMessage()
  const key_label = columns ?? [
    { k: 'Name', l: LANG.NAME },
    { k: 'created_at', l: LANG.CREATED, f: 'date' },
    { k: 'updated_at', l: LANG.UPDATE, f: 'date' },
  ]
  const openWorkOrderAction = { label: LANG.OPEN_WORK_ORDER, run: dispWorkOrder }
  openListDialog({ heading, key_label, data, action: action === 'fnWorkorderOpen' ? openWorkOrderAction : undefined })
}

export function openWorkOrders(data: readonly Row[]): void {
  openListDialog({
    heading: LANG.WORK_ORDERS_FILTERED,
    key_label: [
      { k: 'Nm', l: LANG.NAME },
      { k: 'Typ', l: LANG.TYPE },
      { k: 'Ast', l: LANG.ASSET },
      { k: 'St', l: LANG.STATUS },
      { k: 'As', l: LANG.ASSIGNED },
      { k: 'Cr', l: LANG.CREATED, f: 'date' },
    ],
    status: { key: 'St', tones: { OPEN: 'error', COMPLETED: 'success' } },
    action: { label: LANG.OPEN_WORK_ORDER, run: dispWorkOrder },
    data,
  })
}
