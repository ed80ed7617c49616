import { parseJsonObject } from '@/common/format/decoded'
import { toSentence } from '@/common/format/wording'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type Flag } from '@/common/society/records'
import { createForm, type Field, type Fields } from '@/common/ui/inputs/fields'

/** The society's account with a payment gateway, or the master from which one is made. */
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

/** Each gateway names its own. */
type GatewayFields = Partial<Record<'payment_data' | 'credentials', Record<string, string>>>

type OtherDetail = { allowed_plans?: Record<string, unknown> }

const gatewayOf = ({ data }: Merchant) => parseJsonObject<GatewayFields>(data) ?? {}

const detailOf = ({ other_detail }: Merchant) => parseJsonObject<OtherDetail>(other_detail) ?? {}

export const allowedPlans = (merchant: Merchant) =>
  Object.entries(detailOf(merchant).allowed_plans ?? {}).flatMap(([id, value]) => (value && value !== '0' ? id : []))

/** A new account starts as a copy of its master, without the master's id and plans. */
export const fromMaster = (master: Merchant): Merchant => ({ ...master, id: undefined, other_detail: null })

export function merchantFields(merchant: Merchant): Fields {
  const own = (part: keyof GatewayFields, type: Field['type']) =>
    Object.entries(gatewayOf(merchant)[part] ?? {}).map(([name, value]) => [
      `${part}.${name}`,
      { type, label: toSentence(name).trim(), initialValue: value },
    ])
  const plans = (globalCons.bill_type ?? []).map(({ id, name }) => ({ value: String(id), label: name }))
  return {
    ...Object.fromEntries([...own('payment_data', 'text'), ...own('credentials', 'password')]),
    plans: { type: 'many', label: LANG.BILL_PLAN, choices: plans, initialValue: allowedPlans(merchant) },
    remarks: { type: 'text', label: LANG.REMARKS, initialValue: merchant.remarks ?? '' },
    enable: { type: 'checkbox', label: LANG.ENABLE, initialValue: isFlagSet(merchant.enable) },
  }
}

export const merchantForm = (merchant: Merchant) => createForm(merchantFields(merchant))

export type MerchantForm = ReturnType<typeof merchantForm>

export function merchantBody(merchant: Merchant, form: MerchantForm) {
  const typed = (part: keyof GatewayFields) =>
    Object.fromEntries(Object.keys(gatewayOf(merchant)[part] ?? {}).map((name) => [name, form[`${part}.${name}`]]))
  const detail = detailOf(merchant)
  const plans = (form.plans as string[]).map((id) => [
    id,
    String((allowedPlans(merchant).includes(id) && detail.allowed_plans![id]) || 1),
  ])
  const { id, info, name, view } = merchant
  return {
    data: JSON.stringify({ payment_data: typed('payment_data'), credentials: typed('credentials') }),
    id,
    enable: Number(form.enable),
    info,
    name,
    other_detail: JSON.stringify(
      plans.length || detail.allowed_plans ? { ...detail, allowed_plans: Object.fromEntries(plans) } : detail,
    ),
    remarks: form.remarks,
    view,
  }
}
