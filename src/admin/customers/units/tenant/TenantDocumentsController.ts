import { CONSTANTS } from '@/common/constants'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'

export interface TenantDocument {
  id: number
  name?: string
  url?: string
}

export class TenantDocumentsController extends Controller {
  includesEarlierTenants = false
  readonly documents = this.addController(new LoadedRecord(this.getTenantDocumentbyUnit, getRowsIfList<TenantDocument>))

  constructor(private readonly unit_no: string) {
    super()
  }

  override start(): void {
    void this.documents.load()
  }

  private getTenantDocumentbyUnit() {
    const query = { unit_no: this.unit_no, tag: CONSTANTS.TENANT_DOC_TAG, all: Number(this.includesEarlierTenants) }
    return DataService.getDRSRequest(encodedPath`tenantdocumentbyunit/${getSignedInUser().societyId}`, query)
  }
}
