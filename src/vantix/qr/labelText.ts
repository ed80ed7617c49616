// What QR labels say. The technician app reads these texts back, also from labels printed years ago.
import { settings } from '@/common/settings'
import { activeSiteId } from '../api/AuthService'
import type { ByUuid, QrAccess } from '../records/node'

export type AccessType = NonNullable<QrAccess['_access_config_accessibility']>

const publicText = (mark: 'AS' | 'LC', uuid: string) => `${settings.PUBLIC_UI_URI}-/${activeSiteId()}=${mark}=${uuid}`

export const assetLabelText = ({ uuid }: ByUuid) => publicText('AS', uuid)

export const locationLabelText = ({ uuid }: ByUuid, access: AccessType) =>
  access === 'public' ? publicText('LC', uuid) : `LOCATION::${uuid}`
