import type { Field } from '@/common/ui/inputs/fields'
import type { FilledLine } from './Lines'

/** What stands on a line after its item: the quantity, something that is worked out, or another input. */
export type LineColumn<Item, Own = unknown> =
  | 'Quantity'
  | { label: string; text: (line: FilledLine<Item, Own>) => string | number | undefined }
  | {
      key: keyof Own & string
      field: Field
      /** Default: once the line has an item. */
      enabled?: (line: FilledLine<Item, Own>) => unknown
    }
