import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import type { StoredTemplate } from '@/common/templates/template'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { orSay } from '../orSay'

const getTemplate = () => DataService.getMSGRequest('v1/emailtemplate', { customer_id: getSignedInUser().societyId })

/** The society's e-mail templates, to look at. */
export class EmailTemplatesController extends LoadedList<StoredTemplate> {
  constructor() {
    super(() => orSay(LANG.SERVICE_UNAVAILABLE, getTemplate()))
  }

  override start(): void {
    void this.load()
  }
}
