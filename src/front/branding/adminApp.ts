// The administration app's own name and logo, which the sign-in and contact pages show to its users.
import { settings } from '@/common/settings'

export const ADMIN_APP_NAME = 'Vidivivo Ror'
export const ADMIN_APP_MARK = 'name=admin-app'

export const adminAppLogo = () => `${settings.BRANDING_URL}common/admin-app-logo.png`

export const isForAdminApp = () => location.href.includes(ADMIN_APP_MARK)
