import { LANG } from '@/common/language/texts'
import { ComplianceService } from '../api/ComplianceService'
import { isSavedReply } from '../frame/askAndSave'
import { site } from '../frame/siteCaches'
import type { Compliance, ComplianceWithLinks } from '../records/compliance'
import { COMPLIANCESTATUS, FORM_TYPE } from '../records/constants'
import { copyWithoutSystemFields, type WithUuid, type Period } from '../records/node'
import { openRenewalDialog } from '../renewables/openRenewalDialog'
import type { RenewableConfig, RenewableProps } from '../renewables/renewable'
import { RenewableViewer } from '../renewables/RenewableViewer'
import { Attributes } from './Attributes'

export interface ComplianceViewProps extends RenewableProps<Compliance> {
  /** The series to which a renewal adds the new item. Ignored if the old item has a `master_compliance_uuid`. */
  master?: WithUuid
  /** Increase this number when the item was changed outside the viewer. The viewer then loads the item again. */
  version?: number
}

const COMPLIANCE_CONFIG: RenewableConfig<Compliance, ComplianceWithLinks> = {
  formType: FORM_TYPE.COMPLIANCE,
  rightsModule: 'PPM_CMP',
  statuses: COMPLIANCESTATUS,
  dueDateKey: 'Due Date',
  fieldsWithSeparateInput: ['Asset', 'Due Date'],
  getCategories: () => site.complianceCategory,
  requestRecordWithLinks: ComplianceService.getComplianceByUuid,
  getRecord: ({ compliance }) => compliance,
  updateRecord: ComplianceService.updateCompliance,
  recalculateStatus: ComplianceService.actionComplianceUpdate,
  deleteRecord: ComplianceService.deleteCompliance,
}

export class ComplianceViewController extends RenewableViewer<Compliance, ComplianceWithLinks> {
  /** The checklist. Undefined until it is loaded, so that nobody can save an empty list over the stored one. */
  attributes?: Attributes

  constructor(protected override readonly props: ComplianceViewProps) {
    super(COMPLIANCE_CONFIG, props)
  }

  /** The start date of the item. The first item of a series may have a "Start Date" instead of `from_date`. */
  get fromDate(): string | undefined {
    return this.values.from_date ?? this.values['Start Date']
  }

  override async load(): Promise<ComplianceWithLinks | undefined> {
    const bundle = await super.load()
    if (bundle && !this.attributes) this.attributes = this.addController(new Attributes(this.values.uuid))
    if (bundle) this.attributes!.setStoredAttributes(bundle.attribute)
    return bundle
  }

  async setFromDate(day: unknown): Promise<void> {
    if (day !== this.fromDate) await this.onBlur('from_date', day)
  }

  openRenewalDialog(): Promise<void> {
    return openRenewalDialog({
      name: this.values.Name,
      introduction: LANG.FILL_DETAILS_FOR_NEW_COMPLIANCE,
      endLabel: LANG.TASK_DUE_DATE,
      notes: [LANG.NEW_VERSION_WILL_BE_CURRENT, LANG.FIELDS_COPIED_TO_NEW_COMPLIANCE],
      onRenew: this.renew,
    })
  }

  private async renew({ from, to }: Period): Promise<boolean> {
    const addRenewedItem = async () => {
      await this.reloadRecord()
      return ComplianceService.addCompliance({
        ...copyWithoutSystemFields(this.values),
        from_date: from,
        'Due Date': to,
        master_compliance_uuid: this.values.master_compliance_uuid || this.props.master?.uuid,
        Status: 'ACTIVE',
      })
    }
    const reply = await this.sendWrite('renew', addRenewedItem, { isAccepted: isSavedReply })
    if (reply) this.props.onRenewed?.(this.editor.record)
    return Boolean(reply)
  }
}
