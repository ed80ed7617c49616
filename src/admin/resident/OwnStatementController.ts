import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { createStatementPages } from '../books/statement'
import { getUsablePlans } from '../books/usablePlans'

/** The statement of the signed-in resident. It covers all plans or, with `byPlan`, one plan at a time. */
export class OwnStatementController extends Controller {
  plan?: number
  readonly statementPages = this.addController(createStatementPages(20))

  constructor(private readonly byPlan?: boolean) {
    super()
  }

  override start(): void {
    void this.userHouseStatement(this.byPlan ? getUsablePlans()[0]?.id : undefined)
  }

  userHouseStatement(plan?: number): Promise<void> {
    this.plan = plan
    this.statementPages.clear()
    return this.statementPages.search({ unit: { id: getSignedInUser().id }, plan })
  }
}
