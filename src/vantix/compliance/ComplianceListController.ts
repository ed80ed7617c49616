import { ComplianceService } from '../api/ComplianceService'
import type { Compliance, ComplianceRow } from '../records/compliance'
import { COMPLIANCESTATUS } from '../records/constants'
import { RenewableList, type StatusSearch } from '../renewables/RenewableList'

export class ComplianceListController extends RenewableList<ComplianceRow, Compliance> {
  constructor() {
    super(['ALL', ...COMPLIANCESTATUS], 'ALL')
  }

  getRecord({ compliance }: ComplianceRow): Compliance {
    return compliance
  }

  protected requestPage({ status, str }: StatusSearch, page_no: number) {
    return ComplianceService.getComplianceByFilter({ Status: status, str, page_no })
  }

  protected requestCounts() {
    return ComplianceService.getComplianceStatCount({ from_date: '0000-00-00' })
  }
}
