// How one unit's advance for one charge has changed. The charges must be loaded.
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { chargeNameOf, HISTORY_COLUMNS, ownerFields, type Owner } from './advance'

/** Asks first whose it is. */
export async function openHistoryOfChosenUnit(preset: Owner = {}): Promise<void> {
  const owner = await askQuestion({ heading: LANG.HISTORY, fields: ownerFields(preset) })
  if (owner) await openAdvanceChargeHistoryDTM(owner)
}

export async function openAdvanceChargeHistoryDTM({ user_id, charge_id }: Owner): Promise<void> {
  await showPagedTable({
    heading: [LANG.HISTORY, globalCons.flat?.[user_id!], chargeNameOf(charge_id)].filter(Boolean).join(' | '),
    empty: LANG.NO_DATA_AVAILABLE_FOR_SELECTED_INPUTS,
    columns: HISTORY_COLUMNS,
    size: 20,
    load: (_, page_no, per_page) =>
      DataService.getRequest('advancecharge/history', { page_no, per_page, user_id, charge_id }),
  })
}
