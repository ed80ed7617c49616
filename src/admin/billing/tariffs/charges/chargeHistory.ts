import { activeColumn } from '@/admin/blocks/activeColumn'
import { CHANGED_AT, CHANGED_BY, type Change } from '@/admin/blocks/changeColumns'
import { getLabel, type Labels } from '@/admin/blocks/labels'
import type { Charge } from '@/admin/books/charge'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { APPLICABILITY_LABELS, BASIS_LABELS, FACTOR_LABELS, FREQUENCY_LABELS } from './chargeChoices'

type ChargeChange = Charge & Change & { operation?: string }

const formatValue = (value: unknown) =>
  value && typeof value === 'object' ? JSON.stringify(value) : String(value ?? '')

const createColumn = (
  key: keyof ChargeChange,
  label: string,
  options?: Partial<Column<ChargeChange>>,
): Column<ChargeChange> => ({
  key,
  label,
  text: (row) => formatValue(row[key]) || '-',
  ...options,
})

const createLabelColumn = (
  key: 'applicable' | 'unit_column' | 'charge_frequency' | 'factor',
  label: string,
  labels: Labels,
) => createColumn(key, label, { text: (row) => getLabel(labels, row[key]) || '-' })

/** Opens a list of the changes to one charge, or to all charges. */
export const openHistoryModal = (id?: number) =>
  showPagedTable<ChargeChange>({
    heading: LANG.TARIFF_UPDATES,
    load: (_, page) => DataService.getRequest(DataService.addSociety('charge/history'), { pagination: 1, page, id }),
    columns: [
      createColumn('id', LANG.ID),
      createColumn('name', LANG.NAME),
      createColumn('charge', LANG.CHARGE_RATE, { numeric: true }),
      createColumn('operation', LANG.TYPE),
      CHANGED_BY,
      CHANGED_AT,
    ],
    detailColumns: [
      createColumn('name', LANG.NAME),
      createColumn('tariff_name', LANG.DISPLAY_NAME),
      createColumn('charge', LANG.CHARGE_RATE),
      activeColumn('active', LANG.ACTIVE),
      createLabelColumn('applicable', LANG.APPLICABILIIITY, APPLICABILITY_LABELS),
      createLabelColumn('unit_column', LANG.UNIT_COLUMN, BASIS_LABELS),
      createLabelColumn('charge_frequency', LANG.CHARGE_FREQUENCY, FREQUENCY_LABELS),
      createColumn('tax_id', LANG.TAX_ID),
      createColumn('rules', LANG.RULE, { wide: true }),
      createColumn('config', LANG.CONFIGURATIONS, { wide: true }),
      createColumn('sac_code', LANG.HSN_CODE),
      createColumn('gl_code', LANG.GL_CODE),
      createLabelColumn('factor', LANG.FACTOR, FACTOR_LABELS),
    ],
  })
