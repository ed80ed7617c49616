import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { undefinedToNull } from '@/common/society/jsonFields'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { validateForm } from '@/common/ui/inputs/checks'
import { LedgerService, SAVED } from '../LedgerService'
import { DocumentsController } from '../vouchers/DocumentsController'
import { callMultipleEntryTransaction } from '../vouchers/voucher'
import { formOf, type Entry, type EntryForm, type Party } from './entry'
import { KINDS, type EntryKindName } from './kinds'
import { cleanTaxes, type Taxes } from './taxes'

/** The form of one entry, new or stored. `EntryDialog` draws it. */
export class EntryEditor extends Controller {
  form: EntryForm
  readonly files = this.addController(new DocumentsController())

  constructor(
    readonly kind: EntryKindName,
    private readonly stored?: Entry,
    /** Reads the stored entry as it is now. */
    private readonly latest?: () => Promise<Entry>,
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
    const { form, stored, latest, files } = this
    let now = stored
    let body = this.posted(form, now)
    if (!body) return false
    const first = async () => {
      if (!(await files.haveArrived())) return false
      if (!stored || !latest) return true
      // What has been paid of a bill meanwhile stays paid, and the taxes must still go together.
      now = await latest()
      body = this.posted(mergeChanges(formOf(now), formOf(stored), form), now)
      return Boolean(body)
    }
    const request = () => {
      const documents = mergeChanges(now?.documents, stored?.documents, files.documents) ?? undefined
      const entry = { ...body!, documents }
      return stored
        ? LedgerService.post('updatetransaction', undefinedToNull(entry))
        : callMultipleEntryTransaction(entry)
    }
    return Boolean(
      await this.sendWrite<unknown>('save', request, {
        ...SAVED,
        beforeRequest: first,
        failureText: getRefusalReasons,
      }),
    )
  }

  /** The body, once the form passes its checks. */
  private posted(form: EntryForm, stored?: Entry) {
    const { type, posting } = KINDS[this.kind]
    const { checks = [], ...lines } = posting(form, stored)
    return validateForm(checks) ? { ...lines, type, ...form } : undefined
  }
}
