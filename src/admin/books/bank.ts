import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/lookUp'

/** Where cheques and transfers come from: a payment's `o_bank` is one of these ids. */
export const banks = createLookUp<{ id: number; name: string }>('bankName', () => DataService.getRequest('bankNames'))
