import type { Area } from '@/common/complaints/complaintRecord'
import { LANG } from '@/common/language/texts'
import { getNameTable } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import type { Column } from '@/common/ui/lists/Column'
import { getAreaClusters } from '../areaClusters'
import { getCustomerMessage } from '../customerMessage'
import type { AreaAssociation } from './AreasController'
import type { NatureRow, SubNatureRow } from './natureForms'

const HANDLING_COLUMNS: Column<Pick<NatureRow, 'unhandled' | 'remarks'>>[] = [
  {
    key: 'unhandled',
    label: LANG.STATUS,
    text: ({ unhandled }) => (isFlagSet(unhandled) ? LANG.NOT_HANDLED : ''),
    tone: () => 'warning',
  },
  { key: 'remarks', label: LANG.MESSAGE_TO_CUSTOMER, text: getCustomerMessage, wide: true },
]

export const NATURE_COLUMNS: Column<NatureRow>[] = [
  { key: 'complaint_category', label: LANG.NATURE },
  { key: 'staff_type', label: LANG.STAFF_TYPE },
  ...HANDLING_COLUMNS,
]

export const createSubNatureColumns = (getNatureName: (row: SubNatureRow) => string): Column<SubNatureRow>[] => [
  { key: 'name', label: LANG.SUB_NATURE },
  { key: 'nature', label: LANG.NATURE, text: getNatureName },
  { key: 'disp_order', label: LANG.DISPLA_ORDER, numeric: true },
  ...HANDLING_COLUMNS,
]

export function createAreaColumns(type: Area['type']): Column<Area>[] {
  const nameColumn: Column<Area> = { key: 'name', label: LANG.NAME }
  const clustersColumn: Column<Area> = {
    key: 'clusters',
    label: LANG.CLUSTER,
    text: (area) => getAreaClusters(area).join(', '),
  }
  return type === 'commonarea' ? [nameColumn, clustersColumn] : [nameColumn]
}

export const ASSOCIATION_COLUMNS: Column<AreaAssociation>[] = [
  { key: 'name', label: LANG.CUSTOM_AREA },
  { key: 'unit', label: LANG.UNIT, text: ({ flat_no, user_id }) => flat_no ?? getNameTable('flat')[user_id] ?? '' },
]
