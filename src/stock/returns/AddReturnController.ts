import { today } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { throwRecordGone, findSameRecord } from '@/common/http/current'
import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { sendFollowUpWrites, type FollowUpWrite } from '@/common/ui/dialogs/followUp'
import { validateForm } from '@/common/ui/inputs/checks'
import { isSavedReply } from '@/vantix/frame/askAndStore'
import { IssueService } from '../api/IssueService'
import { ItemService } from '../api/ItemService'
import { StockService } from '../api/StockService'
import { getCountTotals } from '../lines/amounts'
import { checkDate, updateDateOnNewDay } from '../lines/dateWindow'
import { createOneTimeAddition } from '../lines/addOnce'
import { DocumentLines, withoutLastDigit, type FilledLine, type Refusal } from '../lines/Lines'
import { COUNTED_REPORT } from '../lines/movementReport'
import { employees, reasons } from '../lookups/lists'
import { toNodeChoice } from '../lookups/NodeList'
import { defaultWarehouse, onWarehouseChange } from '../lookups/warehouses'
import type { IssueBundle, PricedLine, Return, Stored, StoredLine } from '../records/transaction'
import { issueOf, warehouseIssues } from './warehouseIssues'

export type IssuedLine = StoredLine<PricedLine>

const returnableOf = (line: IssuedLine) => sumAmounts([line.Quantity, -parseAmount(line.Return)])

/** With the tax that was charged then, whatever the item's is now. */
const unitAmountOf = (line: IssuedLine) =>
  parseAmount(line.Amount) / parseAmount(line.Quantity) || parseAmount(line.Price)

export function returnedLine({ item: issued, Quantity = 0 }: FilledLine<IssuedLine>): Return['line_items'][number] {
  const { _ID, Name } = issued
  const uuid = issued.item_id ?? issued.item_uuid
  const Amount = roundAmount(unitAmountOf(issued) * Quantity)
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
  readonly lines: DocumentLines<IssuedLine> = this.addController(
    new DocumentLines<IssuedLine>({ items: () => this.order?.item ?? [], choiceOf: toNodeChoice, limit }),
  )

  private readonly warehouse_id = defaultWarehouse()!.uuid

  /** The uuid of the issue. */
  constructor(public issue?: string) {
    super()
  }

  override start(): void {
    this.onEnd(updateDateOnNewDay(this))
    void reasons.loadIfNeeded()
    void employees.loadIfNeeded()
    this.onEnd(onWarehouseChange(() => warehouseIssues().reload()))
  }

  /** None while the issues are read anew: what an earlier return has taken would be offered again. */
  get order() {
    const { loading, failure } = warehouseIssues()
    return loading || failure ? undefined : issueOf(this.issue)
  }

  get totals() {
    const lines = this.lines.filledRows.map(returnedLine)
    return { ...getCountTotals(lines), 'Total Amount': sumAmounts(lines.map(({ Amount }) => Amount)) }
  }

  issueOrderSelected(uuid: string | undefined): void {
    if (uuid !== this.issue) this.lines.resetItemList()
    this.issue = uuid
  }

  /** The stored return. Undefined: a check failed or the service refused. */
  async returnStock(): Promise<Stored<Return> | undefined> {
    if (
      !validateForm([checkDate(this.date), [!this.order, LANG.FILL_IN_THIS_FIELD, 'Issue'], ...this.lines.lineChecks])
    )
      return
    return (await this.sendWrite('save', this.store, { ...COUNTED_REPORT, beforeRequest: this.isStillReturnable }))
      ?.data
  }

  /** Somebody else may have returned the same goods since the issue was chosen. */
  private async isStillReturnable(): Promise<boolean> {
    const issued = await this.issuedLines()
    for (const row of this.lines.filledRows) row.item = findSameRecord(issued, row.item) ?? throwRecordGone()
    return validateForm(this.lines.lineChecks)
  }

  private async issuedLines(): Promise<IssuedLine[]> {
    const issue = { warehouse_id: this.warehouse_id, uuid: this.issue! }
    return getRowsOrThrow<IssueBundle>(await IssueService.getIssueOrderByUuid(issue))[0]?.item ?? []
  }

  private async store() {
    const updates = this.lines.filledRows.map(({ item, Quantity }): FollowUpWrite<IssuedLine[]> => {
      const add = createOneTimeAddition(Quantity ?? 0)
      const raised = (line: IssuedLine) => ({ ...line, Return: add(line.Return) })
      return {
        name: item.Name,
        write: (issued) => ItemService.updateLineItem(raised(findSameRecord(issued, item) ?? throwRecordGone())),
      }
    })
    const reply = await StockService.returnStock({
      Date: this.date,
      Issue: this.issue!,
      Reason: this.reason,
      warehouse_id: this.warehouse_id,
      line_items: this.lines.filledRows.map(returnedLine),
      ...this.totals,
    })
    if (isSavedReply(reply)) await sendFollowUpWrites(updates, LANG.ISSUE_NOT_UPDATED, this.issuedLines)
    return reply
  }
}
