import type { Complaint } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { current } from '@/common/http/current'
import { isList, isNoError, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { ask } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { passes } from '@/common/ui/inputs/checks'
import { getJobCards, type JobCard } from './jobCard'
import { generateJobCard, initJobCard, startChecks, type Start } from './newJobCard'
import { editChecks, editsOf, START_FIELDS, updatedCard, type Edits } from './jobCardForm'

const REPORT = { accepted: isNoError, place: 'snackbar' } as const

/** The job cards of one complaint. */
export class JobCardsController extends Controller {
  readonly jobCardData = this.has(
    new Loaded(
      () => getJobCards(this.complaint.id),
      ({ cards: sent, tax }) => {
        const cards = listIn<JobCard>(sent ?? [])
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

  override readAgain(): void {
    void this.jobCardData.load()
  }

  async newJobCard(): Promise<void> {
    const { date, time } = initJobCard()
    const fields = { date: { ...START_FIELDS.date, value: date }, time: { ...START_FIELDS.time, value: time } }
    await ask({ heading: LANG.GENERATE_JOB_CARD, fields, ok: LANG.GENERATE, save: this.generateJC })
  }

  async editJobCard(card: JobCard): Promise<void> {
    const save = (edits: Edits) => this.updateJobCard(card, edits)
    await openDialog(() => import('./JobCardForm.vue'), { card, percentage: this.jobCardData.value?.tax, save })
  }

  private async generateJC(start: Start): Promise<boolean> {
    return passes(startChecks(start)) && this.write('new', () => generateJobCard(this.complaint.id, start))
  }

  private async updateJobCard(card: JobCard, edits: Edits): Promise<boolean> {
    const before = editsOf(card)
    const update = async () => {
      const reply = getJobCards(this.complaint.id)
      const cards = reply.then((all) => all.cards ?? all)
      const now = await current(card, cards, ({ doc_id }) => doc_id)
      const body = updatedCard(now, laidOver(editsOf(now), before, edits), (await reply).tax)
      return DataService.postRequest('updateJobCard', body)
    }
    return passes(editChecks(edits)) && this.write(card.doc_id, update)
  }

  private async write(name: JobCard['doc_id'], request: () => Promise<unknown>): Promise<boolean> {
    if (!(await this.send(`card ${name}`, request, REPORT))) return false
    void this.jobCardData.load()
    void this.refreshComplaint()
    return true
  }

  private async refreshComplaint(): Promise<void> {
    const request = DataService.getRequest(at`complaintById/${this.complaint.id}`)
    this.hooks.changed(rowsOf<Complaint>(await this.read('complaint', request, { accepted: isList })).rows[0])
  }
}
