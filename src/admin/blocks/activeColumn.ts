import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Column } from '@/common/ui/lists/Column'

const flagColumn =
  (on: string, off: string) =>
  <Row>(key: keyof Row & string, label: string = LANG.STATUS): Column<Row> => ({
    key,
    label,
    text: (row) => (isFlagSet(row[key] as Flag) ? on : off),
    tone: (row) => (isFlagSet(row[key] as Flag) ? 'success' : 'warning'),
  })

/** A record's flag, as a badge. */
export const activeColumn = flagColumn(LANG.ACTIVE, LANG.INACTIVE)

export const enabledColumn = flagColumn(LANG.ENABLED, LANG.DISABLED)
