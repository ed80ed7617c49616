import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { withEmptied } from '@/common/society/jsonFields'
import { reasonsOf } from '@/common/society/reasonsOf'
import { passes } from '@/common/ui/inputs/checks'
import { LedgerService, SAVED } from '../LedgerService'
import { DocumentsController } from '../vouchers/DocumentsController'
import { callMultipleEntryTransaction } from '../vouchers/voucher'
import { formOf, type Entry, type EntryForm, type Party } from './entry'
import { KINDS, type EntryKindName } from './kinds'
import { cleanTaxes, type Taxes } from './taxes'

/** The form of one entry, new or stored. `EntryDialog` draws it. */
export class EntryEditor extends Controller {
  form: EntryForm
  readonly files = this.has(new DocumentsController())

  constructor(
    readonly kind: EntryKindName,
    private readonly stored?: Entry,
  ) {
    super()
    this.form = stored ? formOf(stored) : { date_time: today() }
    this.files.documents = stored?.documents ?? null
  }

  /** The total of a receipt follows its service amount, until the person types another total. */
  change(form: EntryForm): void {
    const { amount, service_amount } = this.form
    const follows = form.service_amount !== service_amount && amount === service_amount
    this.form = follows ? { ...form, amount: form.service_amount } : form
  }

  setParty(paid_to: Party): void {
    this.form.paid_to = paid_to
  }

  setTaxes(taxes: Taxes): void {
    this.form.taxes = cleanTaxes(this.form.taxes ?? {}, taxes)
  }

  async save(): Promise<boolean> {
    const { type, posting } = KINDS[this.kind]
    const { checks = [], ...lines } = posting(this.form, this.stored)
    // A file that is still on its way would be missing from the entry.
    if (this.files.loading || !passes(checks)) return false
    const body = { ...lines, type, ...this.form, documents: this.files.documents ?? undefined }
    const request = () =>
      body.id ? LedgerService.post('updatetransaction', withEmptied(body)) : callMultipleEntryTransaction(body)
    return Boolean(await this.send<unknown>('save', request, { ...SAVED, failure: reasonsOf }))
  }
}
