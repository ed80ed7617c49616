import { LANG } from '@/common/language/texts'
import { choose, type Offer } from '@/common/ui/dialogs/choose'
import { VendorService } from '../api/VendorService'
import type { Vendor } from '../records/asset'
import { readOnce } from './readOnce'

export const pickVendor = (changes?: Pick<Offer<Vendor>, 'list' | 'add'>) =>
  choose<Vendor>({
    heading: LANG.PICK_VENDOR,
    lead: LANG.PLEASE_CHOOSE_WHICH_VENDORS_YOU_WOULD_LIKE_TO_ASSOCIATE_WITH,
    list: readOnce(VendorService.getVendorBySite),
    label: ({ Name }) => Name,
    pick: 'one',
    ...changes,
  })
