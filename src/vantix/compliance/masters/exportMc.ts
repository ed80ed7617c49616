import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { ComplianceService } from '@/vantix/api/ComplianceService'
import type { Period } from '@/vantix/records/node'

/** An empty date means today. */
function validateAndDownload(entered: Period): boolean {
  const [from, to] = [entered.from || today(), entered.to || today()]
  if (!validateForm([[from > to, LANG.FROM_DATE_AFTER_TO_DATE, 'from']])) return false
  ComplianceService.exportMc({ from, to })
  return true
}

export const exportMc = () =>
  openPrompt({
    heading: LANG.EXPORT_COMPLIANCE,
    fields: { from: { type: 'date', label: LANG.FROM_DATE }, to: { type: 'date', label: LANG.TO_DATE } },
    okLabel: LANG.DOWNLOAD,
    onSave: validateAndDownload,
  })
