import { openEditorDialog, type Editor } from '@/admin/blocks/openEditor'
import type { Bill } from '@/admin/books/bill'
import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/current'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { getUnitLabel } from '@/common/society/records'
import type { AdminBillController } from '../AdminBillController'
import { BY_UNIT } from '../billRecord'
import { editedDetails, updateBody } from './manualBill'
import { DETAIL_FIELDS, gstinWarning, type UnitDetails } from './unitDetails'

const getBill = ({ id }: Pick<Bill, 'id'>) => DataService.getRequest<unknown>(encodedPath`bill/${id}`)

/** Corrects the customer of a stored manual bill, which keeps its number and its amounts. */
export class EditManualBillController extends Controller {
  constructor(private readonly screen: AdminBillController) {
    super()
  }

  async getBillById(id: Bill['id']): Promise<void> {
    const firstIn = (reply: unknown) => parseListReply<Bill>(reply).rows[0]
    const bill = firstIn(
      await this.acceptedReply('bill', getBill({ id }), { isAccepted: (reply) => Boolean(firstIn(reply)) }),
    )
    if (bill) await openEditorDialog(new DetailsEditor(bill, this.screen.list.reloadSearch))
  }
}

class DetailsEditor extends Controller implements Editor {
  readonly fields = DETAIL_FIELDS
  form: UnitDetails

  constructor(
    private readonly bill: Bill,
    private readonly saved: () => unknown,
  ) {
    super()
    this.form = editedDetails(bill)
  }

  get heading(): string {
    return `${LANG.EDIT_MANUAL_BILL}: ${getUnitLabel(this.bill)}`
  }

  get warning(): string | undefined {
    return gstinWarning(this.form)
  }

  async save(): Promise<boolean> {
    const { bill, form } = this
    const updateManualBill = async () => {
      const now = await findCurrentVersion(bill, getBill(bill))
      const details = mergeChanges(editedDetails(now), editedDetails(bill), form)
      return DataService.postRequest('updateManualBill', updateBody(now, details))
    }
    const reply = await this.sendWrite('save', updateManualBill, BY_UNIT)
    if (reply) this.saved()
    return Boolean(reply)
  }
}
