import { addStoredChoice } from '@/admin/blocks/labels'
import { staffTypes } from '@/admin/services/deskLookUps'
import type { SubNature } from '@/common/complaints/complaintRecord'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Fields } from '@/common/ui/inputs/fields'
import { customerMessage } from '../customerMessage'

/** A nature with the staff type that handles it. */
export interface NatureRow {
  complaint_category_id: number
  complaint_category: string
  staff_type_id?: number | null
  staff_type?: string | null
  unhandled?: Flag
  remarks?: string | null
}

export type SubNatureRow = SubNature & { disp_order?: number | string | null }

/** A staff type that comes with a new nature. The service gives it its id. */
const NEW_TYPE = 0

export const natureFields = (row?: NatureRow) =>
  ({
    complaint_category: { type: 'text', label: LANG.NATURE, required: true, initialValue: row?.complaint_category },
    staff_type_id: {
      type: 'choice',
      label: LANG.STAFF_TYPE,
      // Some stored natures have none, and must stay editable.
      required: !row || Boolean(row.staff_type_id),
      initialValue: row?.staff_type_id ?? undefined,
      choices: () => [
        ...addStoredChoice(staffTypes.choices, row?.staff_type_id, row?.staff_type ?? undefined),
        ...(row ? [] : [{ value: NEW_TYPE, label: LANG.ADD_NEW }]),
      ],
    },
    staff_type: {
      type: 'text',
      label: LANG.NEW_NAME,
      required: true,
      initialValue: row?.staff_type ?? '',
      isVisible: ({ staff_type_id }) => staff_type_id === NEW_TYPE,
    },
    unhandled: { type: 'checkbox', label: LANG.NOT_HANDLED, initialValue: isFlagSet(row?.unhandled) },
    remarks: { type: 'lines', label: LANG.MESSAGE_TO_CUSTOMER, initialValue: customerMessage(row) },
  }) satisfies Fields

/** Whether this nature is marked as not handled. Its sub-natures then have no such choice of their own. */
export const validateUnhandle = (natures: readonly NatureRow[], id: unknown) =>
  natures.some((nature) => isSameId(nature.complaint_category_id, id) && isFlagSet(nature.unhandled))

export const subNatureFields = (natures: () => readonly NatureRow[], row: Partial<SubNatureRow>) =>
  ({
    complaint_category_id: {
      type: 'choice',
      label: LANG.NATURE,
      required: true,
      initialValue: row.complaint_category_id,
      choices: () => natures().map((one) => ({ value: one.complaint_category_id, label: one.complaint_category })),
    },
    name: { type: 'text', label: LANG.SUB_NATURE, required: true, initialValue: row.name },
    disp_order: { type: 'number', label: LANG.DISPLA_ORDER, min: 0, initialValue: row.disp_order ?? undefined },
    unhandled: {
      type: 'checkbox',
      label: LANG.NOT_HANDLED,
      initialValue: isFlagSet(row.unhandled),
      isVisible: (form) => !validateUnhandle(natures(), form.complaint_category_id),
    },
    remarks: { type: 'lines', label: LANG.MESSAGE_TO_CUSTOMER, initialValue: customerMessage(row) },
  }) satisfies Fields
