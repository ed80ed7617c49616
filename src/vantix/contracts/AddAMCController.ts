import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import { AMCService } from '../api/AMCService'
import { AddForm } from '../forms/AddForm'
import { FORM_TYPE } from '../records/constants'
import type { Contract } from '../records/contract'
import { createAssetAndVendorFields } from './contractRules'

export class AddAMCController extends AddForm<Contract> {
  constructor() {
    super({
      formType: FORM_TYPE.AMC_FORM,
      rightsModule: 'PPM_AMC',
      required: ['Name', 'From', 'To'],
      hiddenFields: ['Status'],
    })
  }

  protected override createChecks(): Check[] {
    const { To } = this.values
    return [[To && getYMD(String(To)) < today(), LANG.TO_DATE_NOT_PAST, 'To']]
  }

  protected create(values: { Name: string }) {
    const linkFields = createAssetAndVendorFields({ asset: this.selectedAsset, vendor: this.selectedVendor })
    return AMCService.addAmc({ ...values, ...linkFields, enable_alert: false, alert_prepost: '', Status: 'ACTIVE' })
  }
}
