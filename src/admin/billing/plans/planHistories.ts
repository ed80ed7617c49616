import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Plan } from '@/common/society/plan'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { CHANGED_AT_COLUMN, CHANGED_BY_COLUMN, type Change } from '@/admin/blocks/changeColumns'
import { getLabel } from '@/admin/blocks/labels'
import { charges } from '@/admin/books/charge'
import { parseUnitNumbers } from './mapping/UnitMapping'
import { PLAN_TYPES } from './PlanEditor'

export function formatChargeNames(codes: unknown): string {
  const getChargeName = (code: unknown) =>
    charges.rows.find((charge) => String(charge.code) === String(code))?.name ?? []
  return parseJsonList(codes).flatMap(getChargeName).join(', ')
}

/** The service expects the page number in both parameters. */
const loadHistoryPage = (path: string, page: number, planKey: { id: number } | { code: string }) =>
  DataService.getRequest(DataService.addSociety(path), { pagination: page, page, ...planKey })

export const billPlanHistory = ({ id }: Plan) =>
  showPagedTable<Plan & Change>({
    heading: insertValues(LANG.HISTORY_NAMED, { name: LANG.BILL_PLAN }),
    load: (_, page) => loadHistoryPage('billplan/history', page, { id }),
    columns: [
      { key: 'name', label: LANG.NAME },
      { key: 'bt_type', label: LANG.BILL_PLAN, text: ({ bt_type }) => getLabel(PLAN_TYPES, bt_type) },
      { key: 'display_order', label: LANG.ORDER },
      CHANGED_AT_COLUMN,
      CHANGED_BY_COLUMN,
    ],
    detailColumns: [
      {
        key: 'charges',
        label: insertValues(LANG.LIST_NAMED, { name: LANG.CHARGE }),
        wide: true,
        text: (row) => formatChargeNames(row.charges),
      },
    ],
  })

export const billPlanUserMappingHistory = ({ code, name }: Pick<Plan, 'code' | 'name'>) =>
  showPagedTable<Change & { code: string; users: unknown }>({
    heading: insertValues(LANG.HISTORY_NAMED, { name: LANG.UNIT_MAPPING }),
    load: (_, page) => loadHistoryPage('billplanmapping/history', page, { code }),
    columns: [
      { key: 'name', label: LANG.NAME, text: () => name },
      { key: 'code', label: LANG.CODE },
      CHANGED_AT_COLUMN,
      CHANGED_BY_COLUMN,
    ],
    detailColumns: [
      {
        key: 'users',
        label: insertValues(LANG.LIST_NAMED, { name: LANG.UNIT_MAPPING }),
        wide: true,
        text: ({ users }) => parseUnitNumbers(users)?.join(', ') ?? String(users),
      },
    ],
  })
