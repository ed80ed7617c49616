import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { ComplianceService } from '../api/ComplianceService'
import { AddForm } from '../forms/AddForm'
import type { AssetSummary } from '../records/asset'
import type { Compliance } from '../records/compliance'
import { FORM_TYPE } from '../records/constants'
import type { WithUuid } from '../records/node'

export interface AddComplianceProps {
  /** If given, the new item is linked to this asset, and the asset that is chosen in the form is ignored. */
  parentObj?: AssetSummary
  master?: WithUuid
}

export class AddComplianceController extends AddForm<Compliance> {
  constructor(private readonly props: AddComplianceProps) {
    super({
      formType: FORM_TYPE.COMPLIANCE,
      rightsModule: 'PPM_CMP',
      required: ['Name', 'Due Date'],
      hiddenFields: ['Status'],
    })
    this.selectedAsset = props.parentObj
  }

  protected override createChecks(): Check[] {
    const isPast = getYMD(String(this.values['Due Date'])) < today()
    return [[this.values.Status === 'OPEN' && isPast, LANG.COMPLIANCE_DUE_DATE_NOT_PAST, 'Due Date']]
  }

  protected create(values: { Name: string }) {
    const { parentObj = this.selectedAsset, master } = this.props
    const links = { asset_uuid: parentObj?.uuid, master_compliance_uuid: master?.uuid }
    return ComplianceService.addCompliance({ ...values, ...links, Status: 'ACTIVE' })
  }
}
