import { formatDate } from '@/common/format/dates'
import { IssueService } from '../api/IssueService'
import { employees } from '../lookups/lists'
import { NodeLookUp } from '../lookups/NodeList'
import { defaultWarehouse } from '../lookups/warehouses'
import type { IssueBundle } from '../records/transaction'

export const receiverOf = (bundle?: IssueBundle) => employees.findByUuid(bundle?.employee?.[0]?.user_id)

const choiceOf = (bundle: IssueBundle) => ({
  value: bundle.issue.uuid,
  label: [bundle.issue['Issue Code'], formatDate(bundle.issue.Date), receiverOf(bundle)?.name]
    .filter(Boolean)
    .join(' · '),
})

/** The issues of the default warehouse, with their lines. */
export function warehouseIssues() {
  const warehouse_id = defaultWarehouse()?.uuid ?? ''
  return new NodeLookUp(`issues ${warehouse_id}`, () => IssueService.getIssueWithItemNodes({ warehouse_id }), choiceOf)
}

export const issueOf = (uuid?: string) => warehouseIssues().rows.find(({ issue }) => issue.uuid === uuid)
