import type { Charge } from '@/admin/books/charge'
import type { Tax, TaxPart } from '@/admin/books/tax'
import type { CustomValues } from '@/admin/custom-forms/customInputs'
import { parseJsonObject } from '@/common/format/parseJson'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { DataService } from '@/common/http/DataService'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { isFlagSet, type Flag } from '@/common/society/records'
import { parseNumber } from '@/common/ui/inputs/fields'

/** One unit's own rate, tax rates and terms for a charge. */
export interface CustomCharge {
  id: number
  flat_no: string
  charge_id: number | string
  disabled: Flag
  /** JSON text of `RateAndTerms`. */
  charge: string
  /** JSON text of the tax rates: a number for each `TaxPart`. */
  tax: string
  data?: CustomValues | string | null
}

/** One of the terms (conditions) of a custom charge. Only the service's bill run interprets these fields. */
export type ChargeTerm = typeof NEW_CHARGE_TERM_DEFAULTS

export const NEW_CHARGE_TERM_DEFAULTS = {
  rate_by: 'cap',
  rate_key: 'sqft',
  rate_value: 100,
  percent: 0,
  charge_on_key: 'area',
  charge_on_value: 100,
  cycle: 'monthly',
  rate_cycle: 'monthly',
}

export interface RateAndTerms {
  charge?: Amount
  custom_config?: { advance_terms?: boolean; terms?: ChargeTerm[] }
}

export type TaxRates = Record<TaxPart, number>

export interface CustomChargeForm extends TaxRates, Pick<RateAndTerms, 'custom_config'> {
  id?: number
  flat_no?: string
  charge_id?: number
  disabled: boolean
  charge?: number
  data?: CustomValues
}

export const NO_GST: TaxRates = { SGST: 0, CGST: 0, IGST: 0 }

export const toTaxRates = (rules: Tax['rules']): TaxRates => ({
  SGST: parseAmount(rules?.SGST),
  CGST: parseAmount(rules?.CGST),
  IGST: parseAmount(rules?.IGST),
})

export const cgstSgst = ({ SGST, CGST, IGST }: TaxRates): TaxRates => ({
  SGST: SGST || IGST / 2,
  CGST: CGST || IGST / 2,
  IGST: 0,
})

export const Igst = ({ SGST, CGST, IGST }: TaxRates): TaxRates => ({
  ...NO_GST,
  IGST: IGST || sumAmounts([SGST, CGST]),
})

export const parseRateAndTerms = ({ charge }: CustomCharge) => parseJsonObject<RateAndTerms>(charge) ?? {}

export const getChargeTax = ({ tax }: CustomCharge) => parseJsonObject<NonNullable<Tax['rules']>>(tax) ?? {}

export const parseCustomValues = ({ data }: CustomCharge) => parseJsonObject<CustomValues>(data) ?? {}

export const findCurrentCharge = (record: CustomCharge): Promise<CustomCharge> => {
  const { flat_no, charge_id } = record
  return findCurrentVersion(record, DataService.getRequest('usercustomcharges', { charge_id, flat_no }))
}

export function toChargeForm(record: CustomCharge): CustomChargeForm {
  const { charge, custom_config = {} } = parseRateAndTerms(record)
  return {
    id: record.id,
    flat_no: record.flat_no,
    charge_id: Number(record.charge_id),
    disabled: isFlagSet(record.disabled),
    charge: parseNumber(charge),
    custom_config,
    data: parseCustomValues(record),
    ...toTaxRates(getChargeTax(record)),
  }
}

/**
 * Like `mergeChanges`. But if the person has changed one of the three tax rates, all three are taken from the form,
 * because they only make sense together.
 */
export function mergeChargeForm(
  current: CustomCharge,
  original: CustomCharge,
  edited: CustomChargeForm,
): CustomChargeForm {
  const originalForm = toChargeForm(original)
  const isTaxChanged = (Object.keys(NO_GST) as TaxPart[]).some((part) => edited[part] !== originalForm[part])
  return { ...mergeChanges(toChargeForm(current), originalForm, edited), ...(isTaxChanged && toTaxRates(edited)) }
}

export function createChargeBody(form: CustomChargeForm, tariff?: Charge) {
  const { id, flat_no, charge_id, disabled, charge, custom_config, SGST, IGST, CGST, data } = form
  const config = tariff?.config ? JSON.stringify(tariff.config) : undefined
  return {
    flat_no,
    charge_id,
    disabled: Number(disabled),
    charge: JSON.stringify({ charge, custom_config, config }),
    tax: JSON.stringify({ SGST, IGST, CGST }),
    ...(id && { id, data }),
  }
}

export function toExportRow(record: CustomCharge, customFieldKeys: readonly string[]) {
  const { CGST, SGST, IGST } = getChargeTax(record)
  const customEntries = customFieldKeys.map((name) => [name, parseCustomValues(record)[name]])
  return {
    unit_no: record.flat_no,
    charge: parseRateAndTerms(record).charge,
    CGST,
    SGST,
    IGST,
    ...Object.fromEntries(customEntries),
  }
}
