import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { undefinedToNull } from '@/common/society/jsonFields'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { validateForm } from '@/common/ui/inputs/checks'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { DocumentsController } from '../vouchers/DocumentsController'
import { callMultipleEntryTransaction } from '../vouchers/voucher'
import { toEntryForm, type Entry, type EntryForm, type Party } from './entry'
import { ENTRY_KINDS, type EntryKindName } from './kinds'
import { removeExcludedTaxes, type Taxes } from './taxes'

/** The form for an accounting entry, such as an expense. `EntryDialog` shows the form. */
export class EntryEditor extends Controller {
  form: EntryForm
  readonly documentsController = this.addController(new DocumentsController())

  constructor(
    readonly kind: EntryKindName,
    private readonly storedEntry?: Entry,
    /** Loads the current version of a stored entry, because a colleague may have changed the entry meanwhile. */
    private readonly loadLatest?: () => Promise<Entry>,
  ) {
    super()
    this.form = storedEntry ? toEntryForm(storedEntry) : { date_time: today() }
    this.documentsController.documents = storedEntry?.documents ?? null
  }

  /** For income, the total follows the service amount until the person enters a different total. */
  updateFormAndTotal(form: EntryForm): void {
    const { amount, service_amount } = this.form
    const totalFollowsServiceAmount = form.service_amount !== service_amount && amount === service_amount
    this.form = totalFollowsServiceAmount ? { ...form, amount: form.service_amount } : form
  }

  setParty(paid_to: Party): void {
    this.form.paid_to = paid_to
  }

  setTaxes(taxes: Taxes): void {
    this.form.taxes = removeExcludedTaxes(this.form.taxes ?? {}, taxes)
  }

  async save(): Promise<boolean> {
    const { form, storedEntry, loadLatest, documentsController } = this
    let latestEntry = storedEntry
    let body = this.validateAndCreateBody(form, latestEntry)
    if (!body) return false
    const prepareRequestBody = async () => {
      if (!(await documentsController.waitForUploads())) return false
      if (!storedEntry || !loadLatest) return true
      // The changes are merged into the latest version, because the bill may have been paid meanwhile. Then the taxes
      // are checked again, because merged taxes may contradict each other.
      latestEntry = await loadLatest()
      body = this.validateAndCreateBody(
        mergeChanges(toEntryForm(latestEntry), toEntryForm(storedEntry), form),
        latestEntry,
      )
      return Boolean(body)
    }
    const request = () => {
      const documents =
        mergeChanges(latestEntry?.documents, storedEntry?.documents, documentsController.documents) ?? undefined
      const entry = { ...body!, documents }
      return storedEntry
        ? LedgerService.post('updatetransaction', undefinedToNull(entry))
        : callMultipleEntryTransaction(entry)
    }
    return Boolean(
      await this.sendWrite<unknown>('save', request, {
        ...WRITE_OPTIONS,
        beforeRequest: prepareRequestBody,
        failureText: getRefusalReasons,
      }),
    )
  }

  private validateAndCreateBody(form: EntryForm, stored?: Entry) {
    const { type, createPosting } = ENTRY_KINDS[this.kind]
    const { checks = [], ...lines } = createPosting(form, stored)
    return validateForm(checks) ? { ...lines, type, ...form } : undefined
  }
}
