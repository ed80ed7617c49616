import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { undefinedToNull } from '@/common/society/jsonFields'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { validateForm } from '@/common/ui/inputs/checks'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { DocumentsController } from '../vouchers/DocumentsController'
import { callMultipleEntryTransaction } from '../vouchers/voucher'
import { toEntryForm, type Entry, type EntryForm, type Party } from './entry'
import { KINDS, type EntryKindName } from './kinds'
import { removeExcludedTaxes, type Taxes } from './taxes'

/** The form of one entry, new or stored. `EntryDialog` draws it. */
export class EntryEditor extends Controller {
  form: EntryForm
  readonly files = this.addController(new DocumentsController())

  constructor(
    readonly kind: EntryKindName,
    private readonly storedEntry?: Entry,
    /** Reads the stored entry as it is now. */
    private readonly loadLatest?: () => Promise<Entry>,
  ) {
    super()
    this.form = storedEntry ? toEntryForm(storedEntry) : { date_time: today() }
    this.files.documents = storedEntry?.documents ?? null
  }

  /** The total of a receipt follows its service amount, until the person types another total. */
  setForm(form: EntryForm): void {
    const { amount, service_amount } = this.form
    const copiesServiceAmount = form.service_amount !== service_amount && amount === service_amount
    this.form = copiesServiceAmount ? { ...form, amount: form.service_amount } : form
  }

  setParty(paid_to: Party): void {
    this.form.paid_to = paid_to
  }

  setTaxes(taxes: Taxes): void {
    this.form.taxes = removeExcludedTaxes(this.form.taxes ?? {}, taxes)
  }

  async save(): Promise<boolean> {
    const { form, storedEntry, loadLatest, files } = this
    let latestEntry = storedEntry
    let body = this.createBodyIfValid(form, latestEntry)
    if (!body) return false
    const prepareBody = async () => {
      if (!(await files.waitForUploads())) return false
      if (!storedEntry || !loadLatest) return true
      // What has been paid of a bill meanwhile stays paid, and the taxes must still go together.
      latestEntry = await loadLatest()
      body = this.createBodyIfValid(mergeChanges(toEntryForm(latestEntry), toEntryForm(storedEntry), form), latestEntry)
      return Boolean(body)
    }
    const request = () => {
      const documents = mergeChanges(latestEntry?.documents, storedEntry?.documents, files.documents) ?? undefined
      const entry = { ...body!, documents }
      return storedEntry
        ? LedgerService.post('updatetransaction', undefinedToNull(entry))
        : callMultipleEntryTransaction(entry)
    }
    return Boolean(
      await this.sendWrite<unknown>('save', request, {
        ...WRITE_OPTIONS,
        beforeRequest: prepareBody,
        failureText: getRefusalReasons,
      }),
    )
  }

  /** The body, once the form passes its checks. */
  private createBodyIfValid(form: EntryForm, stored?: Entry) {
    const { type, createPosting } = KINDS[this.kind]
    const { checks = [], ...lines } = createPosting(form, stored)
    return validateForm(checks) ? { ...lines, type, ...form } : undefined
  }
}
