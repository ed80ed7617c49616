import { unexpected } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { listIn } from '@/common/screen/Loaded'
import { choose } from '@/common/ui/dialogs/choose'
import { ChecklistService, type Checklist } from '../api/ChecklistService'
import { site } from '../frame/siteCaches'

/** Asks which of the site's checklists to take instructions from. They are read when the first picker opens. */
export async function selectChecklist(): Promise<Checklist | undefined> {
  if (!site.CHECKLISTS_DISP) {
    const checklists = listIn<Checklist>(await ChecklistService.getChecklists().catch(unexpected))
    if (!checklists) return undefined
    site.CHECKLISTS_DISP = checklists
  }
  return choose({
    heading: LANG.SELECT_CHECKLIST,
    note: LANG.CHECKLISTS_TO_IMPORT,
    list: site.CHECKLISTS_DISP,
    label: ({ Name }) => Name,
    pick: 'one',
  })
}
