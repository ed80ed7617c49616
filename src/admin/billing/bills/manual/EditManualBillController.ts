import { openEditorDialog, type Editor } from '@/admin/blocks/openEditor'
import type { Bill } from '@/admin/books/bill'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getUnitLabel } from '@/common/society/records'
import type { AdminBillController } from '../AdminBillController'
import { BILL_WRITE_OPTIONS } from '../billRecord'
import { getPrintedCustomerDetails, createBillUpdateBody } from './manualBill'
import { CUSTOMER_FIELDS, getGstinWarning, type CustomerDetails } from './customerDetails'

const loadBill = ({ id }: Pick<Bill, 'id'>) => DataService.getRequest<unknown>(encodedPath`bill/${id}`)

/** Changes the customer details of a stored manual bill. Its number and amounts stay the same. */
export class EditManualBillController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async getBillById(id: Bill['id']): Promise<void> {
    const getFirstBill = (reply: unknown) => parseListReply<Bill>(reply).rows[0]
    const bill = getFirstBill(
      await this.getAcceptedReply('bill', loadBill({ id }), { isAccepted: (reply) => Boolean(getFirstBill(reply)) }),
    )
    if (bill) await openEditorDialog(new CustomerEditor(bill, this.screen.billList.reloadSearch))
  }
}

class CustomerEditor extends Controller implements Editor {
  readonly fields = CUSTOMER_FIELDS
  form: CustomerDetails

  constructor(
    private readonly bill: Bill,
    private readonly onSaved: () => unknown,
  ) {
    super()
    this.form = getPrintedCustomerDetails(bill)
  }

  get heading(): string {
    return `${LANG.EDIT_MANUAL_BILL}: ${getUnitLabel(this.bill)}`
  }

  get warning(): string | undefined {
    return getGstinWarning(this.form)
  }

  async save(): Promise<boolean> {
    const { bill, form } = this
    const updateManualBill = async () => {
      const currentBill = await findCurrentVersion(bill, loadBill(bill))
      const details = mergeChanges(getPrintedCustomerDetails(currentBill), getPrintedCustomerDetails(bill), form)
      return DataService.postRequest('updateManualBill', createBillUpdateBody(currentBill, details))
    }
    const reply = await this.sendWrite('save', updateManualBill, BILL_WRITE_OPTIONS)
    if (reply) this.onSaved()
    return Boolean(reply)
  }
}
