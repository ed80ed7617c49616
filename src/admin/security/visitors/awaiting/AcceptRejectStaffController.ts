import { watch } from 'vue'
import { visitorService } from '@/admin/services/visitorService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { LANG } from '@/common/language/texts'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { onPageVisible } from '@/common/screen/onPageVisible'
import type { Visit } from '../visits/visit'
import { joinVisitIds, VisitActions } from '../visits/VisitActions'

const loadWaitingVisits = () => visitorService.post('getListForAllowVisit')

/** The visitors who are waiting at the gate until the resident allows or rejects them. */
export class AcceptRejectStaffController extends AdminScreen {
  readonly visitor = this.addController(new LoadedRecord(loadWaitingVisits, getRowsIfList<Visit>))
  readonly actions = this.addController(
    new VisitActions({
      onVisitChanged: () => this.visitor.load(),
      requireStillWaiting: (visit) => findCurrentVersion(visit, loadWaitingVisits()),
      texts: { accepted: LANG.ACCEPTED_SUCCESSFULLY, failed: LANG.GETTING_SOME_ISSUES },
    }),
  )

  override start(): void {
    this.onEnd(watch(() => joinVisitIds(this.visitor.value), this.actions.disableButtonsBriefly))
    this.onEnd(onPageVisible(this.visitor.reload))
    void this.visitor.load()
  }
}
