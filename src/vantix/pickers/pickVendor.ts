import { LANG } from '@/common/language/texts'
import { chooseFromList, type ChoiceOptions } from '@/common/ui/dialogs/choose'
import { VendorService } from '../api/VendorService'
import type { Vendor } from '../records/asset'
import { createCachedSearch } from './createCachedSearch'

export const pickVendor = (options?: Pick<ChoiceOptions<Vendor>, 'list' | 'add'>) =>
  chooseFromList<Vendor>({
    heading: LANG.PICK_VENDOR,
    instruction: LANG.PLEASE_CHOOSE_WHICH_VENDORS_YOU_WOULD_LIKE_TO_ASSOCIATE_WITH,
    list: createCachedSearch(VendorService.getVendorBySite),
    label: ({ Name }) => Name,
    pick: 'one',
    ...options,
  })
