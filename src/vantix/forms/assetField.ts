import { LANG } from '@/common/language/texts'
import type { PPMField } from '../records/form'

/** The field for the linked asset. Some screens always show this field, even if the form doesn't contain it. */
export const ASSET_FIELD: PPMField = { id: 0, name: 'Asset', col_name: LANG.ASSET, type: 'select-asset', is_system: 0 }
