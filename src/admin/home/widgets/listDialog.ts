// The list behind a widget's figure.
import { formatDate, type When } from '@/common/format/dates'
import { at } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import type { Tone } from '@/common/toast'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { popupMsg } from '@/common/ui/messages'
import { openPopupWindow } from '@/common/ui/windows'

export type Row = Record<string, unknown>

/** A column as markup writes it: the field, the label, what stands for no value, and the format. */
export interface KeyLabel {
  k: string
  l: string
  d?: string
  f?: 'date'
}

export interface DataTable {
  heading: string
  key_label: readonly KeyLabel[]
  data: readonly Row[]
  /** The field that is coloured, and how. */
  status?: { key: string; tones: Record<string, Tone> }
  action?: { label: string; run: (row: Row) => void }
}

export function showList({ heading, key_label, data, status, action }: DataTable): void {
  const columns = key_label.map(({ k, l, d = '-', f }): Column<Row> => ({
    key: k,
    label: l,
    text: (row) => (f === 'date' ? formatDate(row[k] as When) : String(row[k] ?? '')) || d,
    tone: k === status?.key ? (row) => status.tones[String(row[k])] : undefined,
  }))
  void showPagedTable({ heading, columns, action, whole: true, load: async () => ({ data, count: data.length }) })
}

export const sayNoData = () => popupMsg({ info: LANG.NO_WIDGET_DATA })

export function dispWorkOrder({ Sq }: Row): void {
  openPopupWindow(settings.PPM_UI_URI + at`#!/wo/${String(Sq)}`)
}

export function openWorkOrders(data: readonly Row[]): void {
  showList({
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
