import { formatDate } from '@/common/format/dates'
import { IssueService } from '../api/IssueService'
import { employees } from '../lookups/lists'
import { ChoiceList } from '../lookups/ChoiceList'
import { defaultWarehouse } from '../lookups/warehouses'
import type { IssueWithLines } from '../records/transaction'

export const findReceiver = (bundle?: IssueWithLines) => employees.findByUuid(bundle?.employee?.[0]?.user_id)

const toIssueChoice = (bundle: IssueWithLines) => ({
  value: bundle.issue.uuid,
  label: [bundle.issue['Issue Code'], formatDate(bundle.issue.Date), findReceiver(bundle)?.name]
    .filter(Boolean)
    .join(' · '),
})

/** The stock issues (goods that were handed out) of the default warehouse, with their lines. */
export function getWarehouseIssueList() {
  const warehouse_id = defaultWarehouse()?.uuid ?? ''
  return new ChoiceList(
    `issues ${warehouse_id}`,
    () => IssueService.getIssueWithItemNodes({ warehouse_id }),
    toIssueChoice,
  )
}

export const findIssue = (uuid?: string) => getWarehouseIssueList().rows.find(({ issue }) => issue.uuid === uuid)
