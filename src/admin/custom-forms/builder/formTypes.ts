import { LANG } from '@/common/language/texts'
import type { FormType } from '../customForm'

export const FORM_HEADINGS: Record<FormType, string> = {
  GUARD_REGISTRATION: LANG.GUARD_VISIT_FORM,
  SELF_REGISTRATION: LANG.SELF_REGISTRATION,
  BILL_PLAN_FORM: LANG.FIELDS_FOR_BILL_PLAN,
  TENANT_FORM: LANG.FIELDS_FOR_TENANT,
  USER_CHARGE_FORM: LANG.FIELDS_FOR_TARIFF,
  USER_INDV_CHARGE_FORM: LANG.FIELDS_FOR_INDIVIDUAL_CHARGE,
  UNIT_OWNER_FORM: LANG.FIELDS_FOR_UNIT_AND_OWNER,
}

export const FORM_TYPES = Object.keys(FORM_HEADINGS) as FormType[]

/** The forms in which visitors choose the purpose of their visit. */
export const VISITOR_FORM_TYPES: FormType[] = ['GUARD_REGISTRATION', 'SELF_REGISTRATION']
