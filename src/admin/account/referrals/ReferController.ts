/*
 * Sends new referrals and lists those of the society. `start` loads the form's fields and two
 * templates, while the list waits until the history view is opened or the 'ALL' filter is chosen.
 * A submit builds its body from the loaded fields and the typed values, and clears the form only
 * after an accepted reply. The other filters work on the rows already loaded.
 */
import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, parseListReply, type ApiReply } from '@/common/http/reply'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import type { StoredTemplate } from '@/common/templates/template'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { askBeforeDiscardingInput } from '@/admin/blocks/askBeforeDiscardingInput'
import type { CustomField } from '@/admin/custom-forms/customForm'
import type { CustomValues } from '@/admin/custom-forms/customInputs'
import { ImportService } from '@/admin/services/ImportService'
import { TemplateService } from '@/admin/services/TemplateService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { createReferralBody, type Referral } from './referral'

/** "ADMIN" shows the person's own referrals, "RESIDENT" those of everybody else. */
export type ReferralFilter = 'ALL' | 'ADMIN' | 'RESIDENT'

const getReferralList = () => DataService.getRequest(DataService.addSociety('referral'))

/**
 * Only the first form of the reply is used. A reply that isn't a list gives undefined, so that it
 * can be told apart from a form without fields.
 */
function parseFormFields(reply: unknown): CustomField[] | undefined {
  const forms = getRowsIfList<{ fields?: CustomField[] }>(reply)
  return forms && parseJsonList(forms[0]?.fields)
}

const ALL_SOCIETIES = 0

/**
 * A failed request and an empty list both give undefined, so either one leads to the shared
 * template. If that is missing too, the result is undefined.
 */
async function loadOwnOrSharedTemplate(type: string, action?: string): Promise<StoredTemplate | undefined> {
  const loadFirstTemplate = async (societyId?: number) => {
    const reply = await ignoreFailure(TemplateService.getTemplatesByAction(type, action, societyId))
    return isSuccess(reply) ? parseListReply<StoredTemplate>(reply).rows[0] : undefined
  }
  // `??` sends the second request only if the first found nothing. The constant is passed
  // explicitly, because leaving the id out asks for the person's own society.
  return (await loadFirstTemplate()) ?? loadFirstTemplate(ALL_SOCIETIES)
}

/** On this screen, a person refers a new customer and sees the society's referrals. */
export class ReferController extends AdminScreen {
  view: 'create' | 'history' = 'create'
  newRefer: CustomValues = {}
  filterType: ReferralFilter = 'ALL'
  referralTemplate?: StoredTemplate
  referralProcessTemplate?: StoredTemplate

  readonly formData = this.addController(
    new LoadedRecord(() => ImportService.getForms(this.loggedinUser.societyId, 'REFERRAL_FORM', 1), parseFormFields),
  )
  readonly referHistoryList: LoadedList<Referral> = this.addController(
    new LoadedList<Referral>(getReferralList, this.matchesFilter),
  )

  /**
   * For person 1 of society 12, this is "12_1".
   */
  get code(): string {
    return `${this.loggedinUser.societyId}_${this.loggedinUser.id}`
  }

  override start(): void {
    this.referHistoryList.table.sort = { key: 'id' }
    // The input is passed as a function, because `newRefer` is replaced by a new object when the
    // form is cleared. A reference taken here would go stale.
    this.onEnd(askBeforeDiscardingInput(() => this.newRefer, this.clearForm))
    void this.formData.load()
    void this.getReferralFormate()
    void this.getProcessFormate()
  }

  changeView(view: 'create' | 'history'): void {
    this.view = view
    // The list is loaded each time the history opens, so it includes referrals sent in the
    // meantime.
    if (view === 'history') void this.referHistoryList.load()
  }

  filterByType(type: ReferralFilter): void {
    this.filterType = type
    if (type === 'ALL') void this.referHistoryList.load()
  }

  async onFormSubmit(): Promise<void> {
    // Until the form's fields are loaded, the body is built with an empty list of fields.
    const body = createReferralBody(this.code, this.formData.value ?? [], this.newRefer)
    const addReferral = () => DataService.postRequest(DataService.addSociety('my/referral'), body)
    // The service can report success without data, for instance for somebody who was referred
    // before. That counts as a refusal, and the typed values stay.
    const hasData = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)
    if (await this.sendWrite('refer', addReferral, { isAccepted: hasData })) this.clearForm()
  }

  private matchesFilter({ user_id }: Referral): boolean {
    // The comparison of two booleans serves both filters. For the person's own referral, 'ADMIN'
    // gives true === true and 'RESIDENT' gives true === false. For somebody else's, the results
    // are the other way round.
    return this.filterType === 'ALL' || isSameId(user_id, this.loggedinUser.id) === (this.filterType === 'ADMIN')
  }

  private clearForm(): void {
    this.newRefer = {}
  }

  private async getReferralFormate(): Promise<void> {
    // The person's `partner_name` is passed as the action here, while the process template is
    // requested without one.
    const terms = loadOwnOrSharedTemplate('REFERRAL_COMMERCIAL_FORMAT', this.loggedinUser.partner_name)
    this.referralTemplate = await this.getResultIfLatest('terms', terms)
  }

  private async getProcessFormate(): Promise<void> {
    this.referralProcessTemplate = await this.getResultIfLatest(
      'process',
      loadOwnOrSharedTemplate('REFERRAL_PROCESS_FORMAT'),
    )
  }
}
