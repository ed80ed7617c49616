// The contents of the QR codes. The technician app also has to read labels that were printed years ago, so don't change
// the format.
import { settings } from '@/common/settings'
import { getActiveSiteId } from '../api/AuthService'
import type { WithUuid, QrAccess } from '../records/node'

export type AccessType = NonNullable<QrAccess['_access_config_accessibility']>

const getPublicUrl = (recordTypeCode: 'AS' | 'LC', uuid: string) =>
  `${settings.PUBLIC_UI_URI}-/${getActiveSiteId()}=${recordTypeCode}=${uuid}`

export const getAssetLabelText = ({ uuid }: WithUuid) => getPublicUrl('AS', uuid)

export const getLocationLabelText = ({ uuid }: WithUuid, access: AccessType) =>
  access === 'public' ? getPublicUrl('LC', uuid) : `LOCATION::${uuid}`
