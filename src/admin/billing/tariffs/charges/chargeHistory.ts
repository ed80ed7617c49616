import { activeColumn } from '@/admin/blocks/activeColumn'
import { CHANGED_AT, CHANGED_BY, type Change } from '@/admin/blocks/changeColumns'
import type { Charge } from '@/admin/books/charge'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'

type Row = Charge & Change & { operation?: string }

const asText = (value: unknown) => (value && typeof value === 'object' ? JSON.stringify(value) : String(value ?? ''))

const shown = (key: keyof Row, label: string, wide?: boolean): Column<Row> => ({
  key,
  label,
  wide,
  text: (row) => asText(row[key]) || '-',
})

/** The recorded changes of one charge, or of all. */
export const openHistoryModal = (id?: number) =>
  showPagedTable<Row>({
    heading: `${LANG.UPDATE_TARIFF} ${LANG.HISTORY}`,
    load: (_, page) => DataService.getRequest(DataService.addSociety('charge/history'), { pagination: 1, page, id }),
    columns: [
      shown('id', LANG.ID),
      shown('name', LANG.NAME),
      shown('charge', LANG.CHARGE_RATE),
      shown('operation', LANG.TYPE),
      CHANGED_BY,
      CHANGED_AT,
    ],
    below: [
      shown('name', LANG.NAME),
      shown('tariff_name', LANG.DISPLAY_NAME),
      shown('charge', LANG.CHARGE_RATE),
      activeColumn('active', LANG.ACTIVE),
      shown('applicable', LANG.APPLICABILIIITY),
      shown('unit_column', LANG.UNIT_COLUMN),
      shown('charge_frequency', LANG.CHARGE_FREQUENCY),
      shown('tax_id', LANG.TAX_ID),
      shown('rules', LANG.RULE, true),
      shown('config', LANG.CONFIGURATIONS, true),
      shown('sac_code', LANG.HSN_CODE),
      shown('gl_code', LANG.GL_CODE),
      shown('factor', LANG.FACTOR),
    ],
  })
