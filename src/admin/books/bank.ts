import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

/** The banks from which cheques and transfers come. A payment's `o_bank` contains the bank's id. */
export const banks = createLookUp<{ id: number; name: string }>('bankName', () => DataService.getRequest('bankNames'))
