/*
 * Shows the job cards of one complaint and lets staff create and edit them. Both dialogs hand
 * their form to a save method that checks it first and then writes through `sendAndReload`. After
 * an accepted write, the cards are loaded again and the complaint is fetched anew for the owner of
 * this controller, who gets it through `onChanged`. An edit is merged into the version that the
 * service holds at that moment, so the changes of others survive.
 */
import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { containsList, hasNoError, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { loadJobCards, type JobCard } from './jobCard'
import { generateJobCard, initJobCard, createStartChecks, type JobCardStart } from './newJobCard'
import { createEditChecks, toJobCardForm, START_TIME_FIELDS, createUpdateBody, type JobCardForm } from './jobCardForm'

const WRITE_OPTIONS = { isAccepted: hasNoError, place: 'snackbar' } as const

export class JobCardsController extends Controller {
  readonly jobCardData = this.addController(
    new LoadedRecord(
      () => loadJobCards(this.complaint.id),
      ({ cards: cardList, tax }) => {
        // Missing cards count as an empty list. If the cards aren't a list, the result is the
        // falsy value of `getRowsIfList` instead of a record.
        const cards = getRowsIfList<JobCard>(cardList ?? [])
        return cards && { cards, tax }
      },
      { cards: [], tax: undefined },
    ),
  )

  constructor(
    private readonly complaint: Complaint,
    /** Called after a job card was saved, because this can also change the status or the charges of the complaint. */
    private readonly hooks: { onChanged: (complaint?: Complaint) => unknown },
  ) {
    super()
  }

  override start(): void {
    void this.jobCardData.load()
  }

  override reloadShownData(): void {
    void this.jobCardData.load()
  }

  async openNewJobCardDialog(): Promise<void> {
    const { date, time } = initJobCard()
    const fields = {
      date: { ...START_TIME_FIELDS.date, initialValue: date },
      time: { ...START_TIME_FIELDS.time, initialValue: time },
    }
    await openPrompt({ heading: LANG.GENERATE_JOB_CARD, fields, okLabel: LANG.GENERATE, onSave: this.generateJC })
  }

  /**
   * The card stays the one that was shown on opening. `updateJobCard` needs these old values to
   * tell which fields the user has changed.
   */
  async openEditDialog(card: JobCard): Promise<void> {
    const save = (form: JobCardForm) => this.updateJobCard(card, form)
    await openDialog(() => import('./JobCardForm.vue'), {
      card,
      taxPercentage: this.jobCardData.value?.tax,
      onSave: save,
    })
  }

  private async generateJC(start: JobCardStart): Promise<boolean> {
    return (
      validateForm(createStartChecks(start)) &&
      this.sendAndReload('new', () => generateJobCard(this.complaint.id, start))
    )
  }

  /**
   * A failed check ends the save before any request. Otherwise the current card is loaded, merged
   * with the edits and posted, all within one write.
   */
  private async updateJobCard(card: JobCard, form: JobCardForm): Promise<boolean> {
    const initialForm = toJobCardForm(card)
    const sendUpdate = async () => {
      // One reply supplies both the cards and the tax percentage. A reply without `cards` is
      // passed on whole, so that `findCurrentVersion` can judge it.
      const reply = loadJobCards(this.complaint.id)
      const cards = reply.then((jobCards) => jobCards.cards ?? jobCards)
      const currentCard = await findCurrentVersion(card, cards, ({ doc_id }) => doc_id)
      // Compares the form with its initial state and applies only the differences to the current
      // card. If the charge was empty on opening, is 200 by now and wasn't touched in the form,
      // 200 is sent.
      const requestBody = createUpdateBody(
        currentCard,
        mergeChanges(toJobCardForm(currentCard), initialForm, form),
        (await reply).tax,
      )
      return DataService.postRequest('updateJobCard', requestBody)
    }
    return validateForm(createEditChecks(form)) && this.sendAndReload(card.doc_id, sendUpdate)
  }

  /**
   * Returns false after a failed write, which leaves the dialog open. The two reloads aren't
   * awaited, so the dialog doesn't stay open for them.
   */
  private async sendAndReload(cardId: JobCard['doc_id'], request: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.sendWrite(`card ${cardId}`, request, WRITE_OPTIONS))) return false
    void this.jobCardData.load()
    void this.reloadComplaint()
    return true
  }

  /**
   * If the reply has no rows, `onChanged` is called without a complaint, so its receiver must cope
   * with undefined.
   */
  private async reloadComplaint(): Promise<void> {
    const request = DataService.getRequest(encodedPath`complaintById/${this.complaint.id}`)
    this.hooks.onChanged(
      parseListReply<Complaint>(await this.getAcceptedReply('complaint', request, { isAccepted: containsList }))
        .rows[0],
    )
  }
}
