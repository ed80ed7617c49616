import { today } from '@/common/format/dates'
import { amount, round, sum } from '@/common/format/money'
import { gone, sameIn } from '@/common/http/current'
import { rowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { followUp, type FollowUp } from '@/common/ui/dialogs/followUp'
import { passes } from '@/common/ui/inputs/checks'
import { isStored } from '@/vantix/frame/askAndStore'
import { IssueService } from '../api/IssueService'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { countTotals } from '../lines/amounts'
import { checkDate, followDay } from '../lines/dateWindow'
import { addOnce } from '../lines/addOnce'
import { Lines, withoutLastDigit, type FilledLine, type Refusal } from '../lines/Lines'
import { COUNTED_REPORT } from '../lines/movementReport'
import { employees, reasons } from '../lookups/lists'
import { byName } from '../lookups/NodeList'
import { defaultWarehouse, onWarehouse } from '../lookups/warehouses'
import type { IssueBundle, PricedLine, Return, Stored, StoredLine } from '../records/transaction'
import { issueOf, warehouseIssues } from './warehouseIssues'

export type IssuedLine = StoredLine<PricedLine>

const returnableOf = (line: IssuedLine) => sum([line.Quantity, -amount(line.Return)])

/** With the tax that was charged then, whatever the item's is now. */
const unitAmountOf = (line: IssuedLine) => amount(line.Amount) / amount(line.Quantity) || amount(line.Price)

export function returnedLine({ item: issued, Quantity = 0 }: FilledLine<IssuedLine>): Return['line_items'][number] {
  const { _ID, Name } = issued
  const uuid = issued.item_id ?? issued.item_uuid
  const Amount = round(unitAmountOf(issued) * Quantity)
  return { _ID, item_id: uuid, item_uuid: uuid, Name, Quantity, Returnable: returnableOf(issued), Amount }
}

function limit({ item }: FilledLine<IssuedLine>, typed: number): Refusal | undefined {
  const isTooLarge = (quantity: number) => quantity > Math.max(0, returnableOf(item))
  if (!isTooLarge(typed)) return undefined
  return { text: LANG.RETURN_ABOVE_RETURNABLE, quantity: withoutLastDigit(typed, isTooLarge), as: 'alert' }
}

/** Issued goods that come back, against the issue that took them out. */
export class AddReturnController extends Controller {
  date = today()
  reason?: string
  readonly lines: Lines<IssuedLine> = this.has(
    new Lines<IssuedLine>({ items: () => this.order?.item ?? [], choiceOf: byName, limit }),
  )

  private readonly warehouse_id = defaultWarehouse()!.uuid

  /** The uuid of the issue. */
  constructor(public issue?: string) {
    super()
  }

  override start(): void {
    this.onEnd(followDay(this))
    void reasons.need()
    void employees.need()
    this.onEnd(onWarehouse(() => warehouseIssues().reload()))
  }

  /** None while the issues are read anew: what an earlier return has taken would be offered again. */
  get order() {
    const { loading, failure } = warehouseIssues()
    return loading || failure ? undefined : issueOf(this.issue)
  }

  get totals() {
    const lines = this.lines.filled.map(returnedLine)
    return { ...countTotals(lines), 'Total Amount': sum(lines.map(({ Amount }) => Amount)) }
  }

  issueOrderSelected(uuid: string | undefined): void {
    if (uuid !== this.issue) this.lines.resetItemList()
    this.issue = uuid
  }

  /** The stored return. Undefined: a check failed or the service refused. */
  async returnStock(): Promise<Stored<Return> | undefined> {
    if (!passes([checkDate(this.date), [!this.order, LANG.FILL_IN_THIS_FIELD, 'Issue'], ...this.lines.checks])) return
    return (await this.send('save', this.store, { ...COUNTED_REPORT, first: this.isStillReturnable }))?.data
  }

  /** Somebody else may have returned the same goods since the issue was chosen. */
  private async isStillReturnable(): Promise<boolean> {
    const issued = await this.issuedLines()
    for (const row of this.lines.filled) row.item = sameIn(issued, row.item) ?? gone()
    return passes(this.lines.checks)
  }

  private async issuedLines(): Promise<IssuedLine[]> {
    const issue = { warehouse_id: this.warehouse_id, uuid: this.issue! }
    return rowsOrThrow<IssueBundle>(await IssueService.getIssueOrderByUuid(issue))[0]?.item ?? []
  }

  private async store() {
    const updates = this.lines.filled.map(({ item, Quantity }): FollowUp<IssuedLine[]> => {
      const add = addOnce(Quantity ?? 0)
      const raised = (line: IssuedLine) => ({ ...line, Return: add(line.Return) })
      return { name: item.Name, write: (issued) => ItemService.updateLineItem(raised(sameIn(issued, item) ?? gone())) }
    })
    const reply = await StockService.returnStock({
      Date: this.date,
      Issue: this.issue!,
      Reason: this.reason,
      warehouse_id: this.warehouse_id,
      line_items: this.lines.filled.map(returnedLine),
      ...this.totals,
    })
    if (isStored(reply)) await followUp(updates, LANG.ISSUE_NOT_UPDATED, this.issuedLines)
    return reply
  }
}
