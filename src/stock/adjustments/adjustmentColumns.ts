import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import type { Column } from '@/common/ui/lists/Column'
import { reasons, resolveEmployee } from '../lookups/lists'
import type { Adjustment, ListedTransaction } from '../records/transaction'

export const ADJUST_TYPES = { add: LANG.ADD, reduce: LANG.REDUCE }

/** Takes the signed-in user's name from the session, because `employees` may not contain administrators. */
const getAuthorName = (id: unknown) =>
  String(id) === String(getSignedInUser().id) ? getSignedInUser().name : resolveEmployee(id)

export const ADJUSTMENT_COLUMNS: Column<ListedTransaction<Adjustment>>[] = [
  { key: 'Sequence No', label: LANG.SEQUENCE_NO },
  { key: 'Date', label: LANG.DATE, text: (row) => formatDate(row.Date) },
  {
    key: 'type',
    label: LANG.TYPE,
    text: ({ type }) => ADJUST_TYPES[type] ?? '',
    tone: ({ type }) => (type === 'add' ? 'success' : 'warning'),
  },
  { key: 'Reason', label: LANG.REASON, text: (row) => reasons.getName(row.Reason) },
  { key: 'created_by', label: LANG.ADJUSTED_BY, text: (row) => getAuthorName(row.created_by) },
]
