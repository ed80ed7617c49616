import type { Tax, TaxPart } from '@/admin/books/tax'
import { parseAmount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { Answers, Field, Fields } from '@/common/ui/inputs/fields'

export type TaxForm = Answers<ReturnType<typeof taxFields>>

const INPUTS = new Intl.ListFormat(document.documentElement.lang || 'en').format([LANG.NAME, LANG.TAX])
export const TAX_INPUTS_NEEDED = `${LANG.INPUT_REQUIRED}, ${INPUTS}`

export function taxFields(tax?: Tax) {
  const glCode = (part: TaxPart, placeholder = fill(LANG.ENTER_THE_GL_CODE_FOR, { part })) =>
    ({
      type: 'text',
      label: fill(LANG.GL_CODE_FOR, { part }),
      placeholder,
      initialValue: tax?.gl_code?.[part],
      isVisible: (form) => form.gl_code,
    }) satisfies Field

  return {
    name: {
      type: 'text',
      label: LANG.NAME,
      placeholder: LANG.ENTER_TAX_NAME,
      required: TAX_INPUTS_NEEDED,
      initialValue: tax?.name,
    },
    tax_rate: {
      type: 'amount',
      label: LANG.ENTER_TAX_RATE,
      placeholder: LANG.ENTER_TAX_RATE,
      required: TAX_INPUTS_NEEDED,
      initialValue: tax ? parseAmount(tax.tax_rate) : 18,
    },
    sap_tax_code: {
      type: 'text',
      label: LANG.SAP_TAX_CODE,
      hint: LANG.TAX_CODE_IN_ERP,
      initialValue: tax?.sap_tax_code ?? '',
    },
    is_default: { type: 'checkbox', label: LANG.SET_AS_DEFAULT, wide: true, initialValue: isDefault(tax) },
    gl_code: {
      type: 'checkbox',
      label: LANG.GL_CODE,
      hint: LANG.SELECT_TO_ENTER_GL_CODE,
      wide: true,
      initialValue: Boolean(tax?.gl_code?.SGST),
    },
    gl_code_sgst: glCode('SGST', LANG.ENTER_GL_CODE_FOR_SGST),
    gl_code_cgst: glCode('CGST'),
    gl_code_igst: glCode('IGST'),
  } satisfies Fields
}

export const isDefault = (tax?: Tax) => Number(tax?.is_default) === 1

/** The box only hides the codes, so they are sent whether it is ticked or not. */
export const taxBody = (form: TaxForm, id?: number) => ({
  ...form,
  gl_code: JSON.stringify({ SGST: form.gl_code_sgst, CGST: form.gl_code_cgst, IGST: form.gl_code_igst }),
  id,
})
