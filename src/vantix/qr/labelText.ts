// What QR labels say. The technician app reads these texts back, also from labels printed years ago.
import { settings } from '@/common/settings'
import { getActiveSiteId } from '../api/AuthService'
import type { ByUuid, QrAccess } from '../records/node'

export type AccessType = NonNullable<QrAccess['_access_config_accessibility']>

const publicText = (mark: 'AS' | 'LC', uuid: string) =>
  `${settings.PUBLIC_UI_URI}-/${getActiveSiteId()}=${mark}=${uuid}`

export const getAssetLabelText = ({ uuid }: ByUuid) => publicText('AS', uuid)

export const getLocationLabelText = ({ uuid }: ByUuid, access: AccessType) =>
  access === 'public' ? publicText('LC', uuid) : `LOCATION::${uuid}`
