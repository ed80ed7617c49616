import { LANG } from '@/common/language/texts'
import type { PPMField } from '../records/form'

/** For a viewer that offers to link an asset, whatever its form holds. */
export const ASSET_FIELD: PPMField = { id: 0, name: 'Asset', col_name: LANG.ASSET, type: 'select-asset', is_system: 0 }
