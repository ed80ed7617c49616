import type { Tax } from '@/admin/books/tax'
import { parseAmount, type Amount } from '@/common/format/money'
import { createCrudHandlers } from '../core/crudHandlers'
import { perSite } from '../core/perSite'

export const [GST_18, GST_5] = [1, 2]

/** All units are in the society's own state. So SGST and CGST are half of the rate each, and IGST is 0. */
const splitTaxRate = (rate: Amount) => ({ SGST: parseAmount(rate) / 2, CGST: parseAmount(rate) / 2, IGST: 0 })

const TAX_SAMPLES: Tax[] = [
  {
    id: GST_18,
    name: 'GST 18%',
    tax_rate: '18.00',
    sap_tax_code: 'A3',
    is_default: 1,
    gl_code: { SGST: '2301', CGST: '2302', IGST: '2303' },
  },
  { id: GST_5, name: 'GST 5%', tax_rate: '5.00', sap_tax_code: 'A1', is_default: 0, gl_code: null },
  {
    id: 3,
    name: 'GST 12%',
    tax_rate: 12,
    sap_tax_code: null,
    is_default: 0,
    gl_code: { SGST: '', CGST: '2302', IGST: '' },
  },
]

export const getTaxes = perSite((): Tax[] =>
  structuredClone(TAX_SAMPLES).map((tax) => ({ ...tax, rules: splitTaxRate(tax.tax_rate) })),
)

export const taxHandlers = createCrudHandlers(getTaxes, {
  name: 'tax',
  jsonFields: ['gl_code', 'rules'],
  getRefusalReason: ({ name }, others) =>
    others.some((other) => other.name === name) && 'A tax of this name exists already.',
  getComputedFields({ is_default, tax_rate }, _, site) {
    if (is_default) for (const tax of getTaxes(site)) tax.is_default = 0
    return { is_default: is_default ? 1 : 0, rules: splitTaxRate(tax_rate) }
  },
})
