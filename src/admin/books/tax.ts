import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { parseJsonFields } from '@/common/society/jsonFields'
import { createLookUp } from '@/common/society/LookUpList'
import type { Flag } from '@/common/society/records'

export type TaxPart = 'SGST' | 'CGST' | 'IGST'

export interface Tax {
  id: number
  name: string
  /** In percent. */
  tax_rate: Amount
  sap_tax_code?: string | null
  is_default?: Flag
  /** The ledger code of each part of the tax. In a request, this is JSON text. */
  gl_code?: Partial<Record<TaxPart, string>> | null
  /** The rate of each part of the tax, which the service derives from `tax_rate`. */
  rules?: Partial<Record<TaxPart, Amount>> | null
}

export const TAX_JSON_FIELDS = ['gl_code', 'rules'] as const

export const parseTax = (sent: object) => parseJsonFields<Tax>(sent, TAX_JSON_FIELDS)

export const taxes = createLookUp('taxes', () => DataService.getRequest('getTax'), { parseRow: parseTax })
