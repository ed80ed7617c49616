import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { signedInUser } from '@/common/session/session'
import type { StoredTemplate } from '@/common/templates/template'
import { Table } from '@/common/ui/lists/Table'
import { orSay } from '../orSay'

const getTemplate = () => DataService.getMSGRequest('v1/emailtemplate', { customer_id: signedInUser().societyId })

/** The society's e-mail templates, to look at. */
export class EmailTemplatesController extends Loaded<ApiReply, StoredTemplate[]> {
  readonly table = new Table(() => this.value ?? [])

  constructor() {
    super(() => orSay(LANG.SERVICE_UNAVAILABLE, getTemplate()), listIn<StoredTemplate>)
  }

  override start(): void {
    void this.load()
  }
}
