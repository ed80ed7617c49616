import { parseJsonObject } from '@/common/format/parseJson'
import { globalCons } from '@/common/society/globalCons'
import type { Fields } from '@/common/ui/inputs/fields'
import type { CustomField } from '@/admin/custom-forms/customForm'
import { toFormField } from '@/common/ui/inputs/storedField'
import type { CustomValues } from '@/admin/custom-forms/customInputs'

/** The record itself contains the answers to the form's required fields. The other answers are in `data`. */
export interface Referral extends CustomValues {
  id: number
  /** The user who made the referral. */
  user_id: number
  status?: string | null
  created_at?: string | null
}

const isRequired = ({ rule }: CustomField) => rule === 'required'

export const createReferralFields = (fields: CustomField[]): Fields =>
  Object.fromEntries(fields.map((field) => [field.col_name, { ...toFormField(field), required: isRequired(field) }]))

export function createReferralBody(code: string, fields: CustomField[], values: CustomValues) {
  const getValues = (selectedFields: CustomField[]) =>
    Object.fromEntries(selectedFields.map(({ col_name }) => [col_name, values[col_name!]]))
  return {
    code,
    ...getValues(fields.filter(isRequired)),
    data: getValues(fields.filter((field) => !isRequired(field))),
  }
}

export const getFieldValue = (referral: Referral, column: string) =>
  String(referral[column] ?? parseJsonObject<CustomValues>(referral.data)?.[column] ?? '')

export const getReferrerName = ({ user_id }: Referral) => globalCons.allUsersById?.[user_id]?.name ?? ''
