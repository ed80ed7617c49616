import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { withDecoded } from '@/common/society/jsonFields'
import { lookUp } from '@/common/society/lookUp'
import type { Flag } from '@/common/society/records'

export type TaxPart = 'SGST' | 'CGST' | 'IGST'

export interface Tax {
  id: number
  name: string
  /** In percent. */
  tax_rate: Amount
  sap_tax_code?: string | null
  is_default?: Flag
  /** The ledger code of each part. Sent as JSON text. */
  gl_code?: Partial<Record<TaxPart, string>> | null
  /** The rate of each part, which the service derives from `tax_rate`. */
  rules?: Partial<Record<TaxPart, Amount>> | null
}

export const TAX_TEXTS = ['gl_code', 'rules'] as const

export const readTax = (sent: object) => withDecoded<Tax>(sent, TAX_TEXTS)

export const taxes = lookUp('taxes', () => DataService.getRequest('getTax'), { read: readTax })
