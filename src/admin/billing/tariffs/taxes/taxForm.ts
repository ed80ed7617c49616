import type { Tax, TaxPart } from '@/admin/books/tax'
import { parseAmount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Answers, Field, Fields } from '@/common/ui/inputs/fields'

export type TaxForm = Answers<ReturnType<typeof createTaxFields>>

const REQUIRED_INPUTS = new Intl.ListFormat(document.documentElement.lang || 'en').format([LANG.NAME, LANG.TAX])
export const MISSING_INPUTS_TEXT = `${LANG.INPUT_REQUIRED}, ${REQUIRED_INPUTS}`

export function createTaxFields(tax?: Tax) {
  const createGlCodeField = (part: TaxPart, placeholder = insertValues(LANG.ENTER_THE_GL_CODE_FOR, { part })) =>
    ({
      type: 'text',
      label: insertValues(LANG.GL_CODE_FOR, { part }),
      placeholder,
      initialValue: tax?.gl_code?.[part],
      isVisible: (form) => form.gl_code,
    }) satisfies Field

  return {
    name: {
      type: 'text',
      label: LANG.NAME,
      placeholder: LANG.ENTER_TAX_NAME,
      required: MISSING_INPUTS_TEXT,
      initialValue: tax?.name,
    },
    tax_rate: {
      type: 'amount',
      label: LANG.ENTER_TAX_RATE,
      placeholder: LANG.ENTER_TAX_RATE,
      required: MISSING_INPUTS_TEXT,
      initialValue: tax ? parseAmount(tax.tax_rate) : 18,
    },
    sap_tax_code: {
      type: 'text',
      label: LANG.SAP_TAX_CODE,
      hint: LANG.TAX_CODE_IN_ERP,
      initialValue: tax?.sap_tax_code ?? '',
    },
    is_default: { type: 'checkbox', label: LANG.SET_AS_DEFAULT, wide: true, initialValue: isDefaultTax(tax) },
    gl_code: {
      type: 'checkbox',
      label: LANG.GL_CODE,
      hint: LANG.SELECT_TO_ENTER_GL_CODE,
      wide: true,
      initialValue: Boolean(tax?.gl_code?.SGST),
    },
    gl_code_sgst: createGlCodeField('SGST', LANG.ENTER_GL_CODE_FOR_SGST),
    gl_code_cgst: createGlCodeField('CGST'),
    gl_code_igst: createGlCodeField('IGST'),
  } satisfies Fields
}

export const isDefaultTax = (tax?: Tax) => Number(tax?.is_default) === 1

/** The ledger codes are sent even if the checkbox above them is unticked, because it only hides their fields. */
export const createTaxBody = (form: TaxForm, id?: number) => ({
  ...form,
  gl_code: JSON.stringify({ SGST: form.gl_code_sgst, CGST: form.gl_code_cgst, IGST: form.gl_code_igst }),
  id,
})
