import { visitorService } from '@/admin/services/visitorService'
import { Screen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'
import { listIn, Loaded } from '@/common/screen/Loaded'
import type { Visit } from '../visits/visit'
import { VisitActions } from '../visits/VisitActions'

/** The visits that wait at the gate for the resident's answer. */
export class AcceptRejectStaffController extends Screen {
  readonly visitor = this.has(new Loaded(() => visitorService.post('getListForAllowVisit'), listIn<Visit>))
  readonly actions = this.has(
    new VisitActions({
      changed: () => this.visitor.load(),
      texts: { accepted: LANG.ACCEPTED_SUCCESSFULLY, refused: LANG.GETTING_SOME_ISSUES },
    }),
  )

  override start(): void {
    void this.visitor.load()
  }
}
