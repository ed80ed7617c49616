import { watch } from 'vue'
import { visitorService } from '@/admin/services/visitorService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { DataService } from '@/common/http/DataService'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import type { Visit } from '../visits/visit'
import { joinVisitIds, VisitActions } from '../visits/VisitActions'
import { createCancellationBody, type Pass } from './pass'

export type SearchKind = 'Visit' | 'Pass'

/** The list is in `data` or in `data.visits`. Passes also arrive under the name `visits`. */
export const parseSearchReply = <Row>(reply: ApiReply) =>
  getRowsIfList<Row>((reply.data as { visits?: Row[] } | undefined)?.visits ?? reply)

export class SearchPassController extends AdminScreen {
  searchBy: SearchKind = 'Visit'
  inputData = ''
  /** The search text for which the list was loaded. The person may already have changed `inputData`. */
  private submittedInput = ''

  readonly visits = this.addController(
    new LoadedRecord(() => this.searchPass('getVisitsForResident'), parseSearchReply<Visit>),
  )
  readonly passes = this.addController(new LoadedRecord(() => this.searchPass('searchPass'), parseSearchReply<Pass>))
  readonly actions = this.addController(
    new VisitActions({ onVisitChanged: () => this.searchBy === 'Visit' && this.load('Visit') }),
  )

  override start(): void {
    this.onEnd(watch(() => joinVisitIds(this.visits.value), this.actions.disableButtonsBriefly))
    void this.load(this.searchBy)
  }

  async load(kind: SearchKind): Promise<void> {
    this.searchBy = kind
    this.inputData = ''
    await this.searchItems()
  }

  async searchItems(): Promise<void> {
    this.submittedInput = this.inputData
    await (this.searchBy === 'Pass' ? this.passes : this.visits).load()
  }

  async openConfirm(pass: Pass): Promise<void> {
    const lines = [LANG.SURE_TO_CANCEL_PASS, pass.name ?? '']
    if (
      await openPrompt({
        heading: LANG.TITLE_WAR,
        lines,
        okLabel: LANG.PLAIN_YES,
        cancelLabel: LANG.NO,
        isDangerous: true,
      })
    )
      await this.cancelPass(pass)
  }

  private async cancelPass(pass: Pass): Promise<void> {
    const request = () => DataService.postVMSRequest('v1/cancelpass', createCancellationBody(pass, this.loggedinUser))
    const sendOptions = { isAccepted: hasNoError, successText: LANG.PASS_CANCELED }
    if (await this.sendWrite(`cancel ${pass.id}`, request, sendOptions)) await this.load('Pass')
  }

  private searchPass(path: string): Promise<ApiReply> {
    return visitorService.post(path, { residentId: this.loggedinUser.id, input: this.submittedInput })
  }
}
