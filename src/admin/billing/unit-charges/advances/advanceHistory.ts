// Shows the history of a unit's advance payments for a charge. Load the list `advanceCharges` first, because the
// dialogs show the names of its charges.
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { getChargeName, HISTORY_COLUMNS, createUnitAndChargeFields, type UnitAndCharge } from './advance'

export async function askUnitAndOpenHistory(initialChoice: UnitAndCharge = {}): Promise<void> {
  const unitAndCharge = await openPrompt({ heading: LANG.HISTORY, fields: createUnitAndChargeFields(initialChoice) })
  if (unitAndCharge) await openAdvanceChargeHistoryDTM(unitAndCharge)
}

export async function openAdvanceChargeHistoryDTM({ user_id, charge_id }: UnitAndCharge): Promise<void> {
  await showPagedTable({
    heading: [LANG.HISTORY, globalCons.flat?.[user_id!], getChargeName(charge_id)].filter(Boolean).join(' | '),
    emptyText: LANG.NO_DATA_AVAILABLE_FOR_SELECTED_INPUTS,
    columns: HISTORY_COLUMNS,
    size: 20,
    load: (_, page_no, per_page) =>
      DataService.getRequest('advancecharge/history', { page_no, per_page, user_id, charge_id }),
  })
}
