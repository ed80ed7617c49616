import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import type { StoredTemplate } from '@/common/templates/template'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { replaceErrorByRefusal } from '../replaceErrorByRefusal'

const getTemplate = () => DataService.getMSGRequest('v1/emailtemplate', { customer_id: getSignedInUser().societyId })

/** The society's e-mail templates. The person can only read them here. */
export class EmailTemplatesController extends LoadedList<StoredTemplate> {
  constructor() {
    super(() => replaceErrorByRefusal(LANG.SERVICE_UNAVAILABLE, getTemplate()))
  }

  override start(): void {
    void this.load()
  }
}
