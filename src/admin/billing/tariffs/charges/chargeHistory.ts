import { activeColumn } from '@/admin/blocks/activeColumn'
import { CHANGED_AT_COLUMN, CHANGED_BY_COLUMN, type Change } from '@/admin/blocks/changeColumns'
import { getLabel, type Labels } from '@/admin/blocks/labels'
import type { Charge } from '@/admin/books/charge'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Column } from '@/common/ui/lists/Column'
import { APPLICABILITY_LABELS, CHARGE_BASIS_LABELS, FACTOR_LABELS, FREQUENCY_LABELS } from './chargeChoices'

type ChargeChange = Charge & Change & { operation?: string }

const formatValue = (value: unknown) =>
  value && typeof value === 'object' ? JSON.stringify(value) : String(value ?? '')

const createChangeColumn = (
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
) => createChangeColumn(key, label, { text: (row) => getLabel(labels, row[key]) || '-' })

export const openHistoryModal = (id?: number) =>
  showPagedTable<ChargeChange>({
    heading: LANG.TARIFF_UPDATES,
    load: (_, page) => DataService.getRequest(DataService.addSociety('charge/history'), { pagination: 1, page, id }),
    columns: [
      createChangeColumn('id', LANG.ID),
      createChangeColumn('name', LANG.NAME),
      createChangeColumn('charge', LANG.CHARGE_RATE, { numeric: true }),
      createChangeColumn('operation', LANG.TYPE),
      CHANGED_BY_COLUMN,
      CHANGED_AT_COLUMN,
    ],
    detailColumns: [
      createChangeColumn('name', LANG.NAME),
      createChangeColumn('tariff_name', LANG.DISPLAY_NAME),
      createChangeColumn('charge', LANG.CHARGE_RATE),
      activeColumn('active', LANG.ACTIVE),
      createLabelColumn('applicable', LANG.APPLICABILIIITY, APPLICABILITY_LABELS),
      createLabelColumn('unit_column', LANG.UNIT_COLUMN, CHARGE_BASIS_LABELS),
      createLabelColumn('charge_frequency', LANG.CHARGE_FREQUENCY, FREQUENCY_LABELS),
      createChangeColumn('tax_id', LANG.TAX_ID),
      createChangeColumn('rules', LANG.RULE, { wide: true }),
      createChangeColumn('config', LANG.CONFIGURATIONS, { wide: true }),
      createChangeColumn('sac_code', LANG.HSN_CODE),
      createChangeColumn('gl_code', LANG.GL_CODE),
      createLabelColumn('factor', LANG.FACTOR, FACTOR_LABELS),
    ],
  })
