import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { staffTypes } from '@/admin/services/deskLookUps'
import type { SubNature } from '@/common/complaints/complaintRecord'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Fields } from '@/common/ui/inputs/fields'
import { getCustomerMessage } from '../customerMessage'

/** A complaint type (nature), with the type of staff who handle it. */
export interface NatureRow {
  complaint_category_id: number
  complaint_category: string
  staff_type_id?: number | null
  staff_type?: string | null
  unhandled?: Flag
  remarks?: string | null
}

export type SubNatureRow = SubNature & { disp_order?: number | string | null }

/** The choice "Add new". The person enters a name, and saving the complaint type also adds this staff type. */
const NEW_STAFF_TYPE = 0

export const createNatureFields = (row?: NatureRow) =>
  ({
    complaint_category: { type: 'text', label: LANG.NATURE, required: true, initialValue: row?.complaint_category },
    staff_type_id: {
      type: 'choice',
      label: LANG.STAFF_TYPE,
      // Some stored complaint types have no staff type, but must remain editable.
      required: !row || Boolean(row.staff_type_id),
      initialValue: row?.staff_type_id ?? undefined,
      choices: () => [
        ...addChoiceIfMissing(staffTypes.choices, row?.staff_type_id, row?.staff_type ?? undefined),
        ...(row ? [] : [{ value: NEW_STAFF_TYPE, label: LANG.ADD_NEW }]),
      ],
    },
    staff_type: {
      type: 'text',
      label: LANG.NEW_NAME,
      required: true,
      initialValue: row?.staff_type ?? '',
      isVisible: ({ staff_type_id }) => staff_type_id === NEW_STAFF_TYPE,
    },
    unhandled: { type: 'checkbox', label: LANG.NOT_HANDLED, initialValue: isFlagSet(row?.unhandled) },
    remarks: { type: 'lines', label: LANG.MESSAGE_TO_CUSTOMER, initialValue: getCustomerMessage(row) },
  }) satisfies Fields

/**
 * Returns whether the society has marked the complaint type as "not handled". If so, its subtypes aren't handled
 * either, and their form hides the checkbox `unhandled`.
 */
export const validateUnhandle = (natures: readonly NatureRow[], natureId: unknown) =>
  natures.some((nature) => isSameId(nature.complaint_category_id, natureId) && isFlagSet(nature.unhandled))

export const createSubNatureFields = (getNatures: () => readonly NatureRow[], row: Partial<SubNatureRow>) =>
  ({
    complaint_category_id: {
      type: 'choice',
      label: LANG.NATURE,
      required: true,
      initialValue: row.complaint_category_id,
      choices: () =>
        getNatures().map((nature) => ({ value: nature.complaint_category_id, label: nature.complaint_category })),
    },
    name: { type: 'text', label: LANG.SUB_NATURE, required: true, initialValue: row.name },
    disp_order: { type: 'number', label: LANG.DISPLA_ORDER, min: 0, initialValue: row.disp_order ?? undefined },
    unhandled: {
      type: 'checkbox',
      label: LANG.NOT_HANDLED,
      initialValue: isFlagSet(row.unhandled),
      isVisible: (form) => !validateUnhandle(getNatures(), form.complaint_category_id),
    },
    remarks: { type: 'lines', label: LANG.MESSAGE_TO_CUSTOMER, initialValue: getCustomerMessage(row) },
  }) satisfies Fields
