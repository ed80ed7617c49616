import { parseJsonObject } from '@/common/format/parseJson'
import { toSentence } from '@/common/format/wording'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type Flag } from '@/common/society/records'
import { createForm, type Field, type Fields } from '@/common/ui/inputs/fields'

/** The society's account with a payment gateway, or the template ("master") from which such an account is created. */
export interface Merchant {
  id?: number
  name: string
  /** JSON text of the `GatewayFields`. */
  data?: string | null
  /** JSON text of the `OtherDetail`. */
  other_detail?: string | null
  enable?: Flag
  info?: string | null
  remarks?: string | null
  view?: string | null
}

/** The values that a gateway needs, by name. Each gateway has its own names. */
type GatewayFields = Partial<Record<'payment_data' | 'credentials', Record<string, string>>>

type OtherDetail = { allowed_plans?: Record<string, unknown> }

const parseGatewayFields = ({ data }: Merchant) => parseJsonObject<GatewayFields>(data) ?? {}

const parseOtherDetail = ({ other_detail }: Merchant) => parseJsonObject<OtherDetail>(other_detail) ?? {}

export const getAllowedPlanIds = (merchant: Merchant) =>
  Object.entries(parseOtherDetail(merchant).allowed_plans ?? {}).flatMap(([id, value]) =>
    value && value !== '0' ? id : [],
  )

/** A new account starts as a copy of the chosen template ("master"), without the template's id and plans. */
export const createMerchantFromMaster = (master: Merchant): Merchant => ({
  ...master,
  id: undefined,
  other_detail: null,
})

export function createMerchantFields(merchant: Merchant): Fields {
  const createGatewayFields = (part: keyof GatewayFields, type: Field['type']) =>
    Object.entries(parseGatewayFields(merchant)[part] ?? {}).map(([name, value]) => [
      `${part}.${name}`,
      { type, label: toSentence(name).trim(), initialValue: value },
    ])
  const planChoices = (globalCons.bill_type ?? []).map(({ id, name }) => ({ value: String(id), label: name }))
  return {
    ...Object.fromEntries([
      ...createGatewayFields('payment_data', 'text'),
      ...createGatewayFields('credentials', 'password'),
    ]),
    plans: { type: 'many', label: LANG.BILL_PLAN, choices: planChoices, initialValue: getAllowedPlanIds(merchant) },
    remarks: { type: 'text', label: LANG.REMARKS, initialValue: merchant.remarks ?? '' },
    enable: { type: 'checkbox', label: LANG.ENABLE, initialValue: isFlagSet(merchant.enable) },
  }
}

export const toMerchantForm = (merchant: Merchant) => createForm(createMerchantFields(merchant))

export type MerchantForm = ReturnType<typeof toMerchantForm>

export function createMerchantBody(merchant: Merchant, form: MerchantForm) {
  const getEnteredValues = (part: keyof GatewayFields) =>
    Object.fromEntries(
      Object.keys(parseGatewayFields(merchant)[part] ?? {}).map((name) => [name, form[`${part}.${name}`]]),
    )
  const detail = parseOtherDetail(merchant)
  const planEntries = (form.plans as string[]).map((id) => [
    id,
    String((getAllowedPlanIds(merchant).includes(id) && detail.allowed_plans![id]) || 1),
  ])
  const { id, info, name, view } = merchant
  return {
    data: JSON.stringify({
      payment_data: getEnteredValues('payment_data'),
      credentials: getEnteredValues('credentials'),
    }),
    id,
    enable: Number(form.enable),
    info,
    name,
    other_detail: JSON.stringify(
      planEntries.length || detail.allowed_plans
        ? { ...detail, allowed_plans: Object.fromEntries(planEntries) }
        : detail,
    ),
    remarks: form.remarks,
    view,
  }
}
