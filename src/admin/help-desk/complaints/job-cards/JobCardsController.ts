import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { findCurrentVersion } from '@/common/http/current'
import { containsList, isNoError, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { getJobCards, type JobCard } from './jobCard'
import { generateJobCard, initJobCard, startChecks, type Start } from './newJobCard'
import { editChecks, editsOf, START_FIELDS, updatedCard, type Edits } from './jobCardForm'

const REPORT = { isAccepted: isNoError, place: 'snackbar' } as const

/** The job cards of one complaint. */
export class JobCardsController extends Controller {
  readonly jobCardData = this.addController(
    new LoadedRecord(
      () => getJobCards(this.complaint.id),
      ({ cards: sent, tax }) => {
        const cards = getRowsIfList<JobCard>(sent ?? [])
        return cards && { cards, tax }
      },
      { cards: [], tax: undefined },
    ),
  )

  constructor(
    private readonly complaint: Complaint,
    /** A card changes its complaint too: its status, or its charges. */
    private readonly hooks: { changed: (complaint?: Complaint) => unknown },
  ) {
    super()
  }

  override start(): void {
    void this.jobCardData.load()
  }

  override reloadShownData(): void {
    void this.jobCardData.load()
  }

  async newJobCard(): Promise<void> {
    const { date, time } = initJobCard()
    const fields = {
      date: { ...START_FIELDS.date, initialValue: date },
      time: { ...START_FIELDS.time, initialValue: time },
    }
    await askQuestion({ heading: LANG.GENERATE_JOB_CARD, fields, okLabel: LANG.GENERATE, onSave: this.generateJC })
  }

  async editJobCard(card: JobCard): Promise<void> {
    const save = (edits: Edits) => this.updateJobCard(card, edits)
    await openDialog(() => import('./JobCardForm.vue'), { card, percentage: this.jobCardData.value?.tax, onSave: save })
  }

  private async generateJC(start: Start): Promise<boolean> {
    return validateForm(startChecks(start)) && this.write('new', () => generateJobCard(this.complaint.id, start))
  }

  private async updateJobCard(card: JobCard, edits: Edits): Promise<boolean> {
    const before = editsOf(card)
    const update = async () => {
      const reply = getJobCards(this.complaint.id)
      const cards = reply.then((all) => all.cards ?? all)
      const now = await findCurrentVersion(card, cards, ({ doc_id }) => doc_id)
      const body = updatedCard(now, mergeChanges(editsOf(now), before, edits), (await reply).tax)
      return DataService.postRequest('updateJobCard', body)
    }
    return validateForm(editChecks(edits)) && this.write(card.doc_id, update)
  }

  private async write(name: JobCard['doc_id'], request: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.sendWrite(`card ${name}`, request, REPORT))) return false
    void this.jobCardData.load()
    void this.refreshComplaint()
    return true
  }

  private async refreshComplaint(): Promise<void> {
    const request = DataService.getRequest(encodedPath`complaintById/${this.complaint.id}`)
    this.hooks.changed(
      parseListReply<Complaint>(await this.acceptedReply('complaint', request, { isAccepted: containsList })).rows[0],
    )
  }
}
