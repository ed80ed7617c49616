import { watch } from 'vue'
import { visitorService } from '@/admin/services/visitorService'
import { Screen } from '@/admin/shell/Screen'
import { current } from '@/common/http/current'
import { LANG } from '@/common/language/texts'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { onReturn } from '@/common/screen/onReturn'
import type { Visit } from '../visits/visit'
import { idsOf, VisitActions } from '../visits/VisitActions'

const getWaiting = () => visitorService.post('getListForAllowVisit')

/** The visits that wait at the gate for the resident's answer. */
export class AcceptRejectStaffController extends Screen {
  readonly visitor = this.has(new Loaded(getWaiting, listIn<Visit>))
  readonly actions = this.has(
    new VisitActions({
      changed: () => this.visitor.load(),
      latest: (visit) => current(visit, getWaiting()),
      texts: { accepted: LANG.ACCEPTED_SUCCESSFULLY, refused: LANG.GETTING_SOME_ISSUES },
    }),
  )

  override start(): void {
    this.onEnd(watch(() => idsOf(this.visitor.value), this.actions.rest))
    this.onEnd(onReturn(this.visitor.reload))
    void this.visitor.load()
  }
}
