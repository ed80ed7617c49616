import { activeColumn } from '@/admin/blocks/activeColumn'
import { CHANGED_AT, CHANGED_BY, type Change } from '@/admin/blocks/changeColumns'
import { getLabel, type Labels } from '@/admin/blocks/labels'
import type { Charge } from '@/admin/books/charge'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { APPLICABILITIES, BASES, FACTORS, FREQUENCIES } from './chargeChoices'

type Row = Charge & Change & { operation?: string }

const asText = (value: unknown) => (value && typeof value === 'object' ? JSON.stringify(value) : String(value ?? ''))

const shown = (key: keyof Row, label: string, more?: Partial<Column<Row>>): Column<Row> => ({
  key,
  label,
  text: (row) => asText(row[key]) || '-',
  ...more,
})

const named = (key: 'applicable' | 'unit_column' | 'charge_frequency' | 'factor', label: string, names: Labels) =>
  shown(key, label, { text: (row) => getLabel(names, row[key]) || '-' })

/** The recorded changes of one charge, or of all. */
export const openHistoryModal = (id?: number) =>
  showPagedTable<Row>({
    heading: LANG.TARIFF_UPDATES,
    load: (_, page) => DataService.getRequest(DataService.addSociety('charge/history'), { pagination: 1, page, id }),
    columns: [
      shown('id', LANG.ID),
      shown('name', LANG.NAME),
      shown('charge', LANG.CHARGE_RATE, { numeric: true }),
      shown('operation', LANG.TYPE),
      CHANGED_BY,
      CHANGED_AT,
    ],
    below: [
      shown('name', LANG.NAME),
      shown('tariff_name', LANG.DISPLAY_NAME),
      shown('charge', LANG.CHARGE_RATE),
      activeColumn('active', LANG.ACTIVE),
      named('applicable', LANG.APPLICABILIIITY, APPLICABILITIES),
      named('unit_column', LANG.UNIT_COLUMN, BASES),
      named('charge_frequency', LANG.CHARGE_FREQUENCY, FREQUENCIES),
      shown('tax_id', LANG.TAX_ID),
      shown('rules', LANG.RULE, { wide: true }),
      shown('config', LANG.CONFIGURATIONS, { wide: true }),
      shown('sac_code', LANG.HSN_CODE),
      shown('gl_code', LANG.GL_CODE),
      named('factor', LANG.FACTOR, FACTORS),
    ],
  })
