import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Column } from '@/common/ui/lists/Column'

const createFlagColumn =
  (onText: string, offText: string) =>
  <Row>(key: keyof Row & string, label: string = LANG.STATUS): Column<Row> => ({
    key,
    label,
    text: (row) => (isFlagSet(row[key] as Flag) ? onText : offText),
    tone: (row) => (isFlagSet(row[key] as Flag) ? 'success' : 'warning'),
  })

export const activeColumn = createFlagColumn(LANG.ACTIVE, LANG.INACTIVE)

export const enabledColumn = createFlagColumn(LANG.ENABLED, LANG.DISABLED)
