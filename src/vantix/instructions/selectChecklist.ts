import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { ChecklistService, type Checklist } from '../api/ChecklistService'
import { site } from '../frame/siteCaches'

/** Lets the person choose the checklist whose instructions are copied. The checklists are loaded only once. */
export async function selectChecklist(): Promise<Checklist | undefined> {
  if (!site.CHECKLISTS_DISP) {
    const checklists = getRowsIfList<Checklist>(await ChecklistService.getChecklists().catch(reportError))
    if (!checklists) return undefined
    site.CHECKLISTS_DISP = checklists
  }
  return chooseFromList({
    heading: LANG.SELECT_CHECKLIST,
    note: LANG.CHECKLISTS_TO_IMPORT,
    list: site.CHECKLISTS_DISP,
    label: ({ Name }) => Name,
    pick: 'one',
  })
}
