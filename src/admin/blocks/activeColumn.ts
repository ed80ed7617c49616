import { LANG } from '@/common/language/texts'
import { isSet, type Flag } from '@/common/society/records'
import type { Column } from '@/common/ui/lists/Column'

/** A record's `active`, as a badge. */
export const activeColumn = <Row extends { active: Flag }>(label: string = LANG.ACTIVE): Column<Row> => ({
  key: 'active',
  label,
  text: ({ active }: Row) => (isSet(active) ? LANG.ACTIVE : LANG.INACTIVE),
  tone: ({ active }) => (isSet(active) ? 'success' : 'warning'),
})
