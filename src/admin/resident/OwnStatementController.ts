import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'
import { statementPages } from '../books/statement'
import { usablePlans } from '../books/usablePlans'

/** The signed-in resident's account: over all plans, or plan by plan from the first one on. */
export class OwnStatementController extends Controller {
  plan?: number
  readonly statement = this.has(statementPages(20))

  constructor(private readonly byPlan?: boolean) {
    super()
  }

  override start(): void {
    void this.userHouseStatement(this.byPlan ? usablePlans()[0]?.id : undefined)
  }

  userHouseStatement(plan?: number): Promise<void> {
    this.plan = plan
    this.statement.clear()
    return this.statement.search({ unit: { id: signedInUser().id }, plan })
  }
}
