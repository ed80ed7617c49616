// The name and logo of the administration app. The sign-in and contact pages show them to the app's users.
import { settings } from '@/common/settings'

export const ADMIN_APP_NAME = 'Vidivivo Ror'
export const ADMIN_APP_PARAMETER = 'name=admin-app'

export const adminAppLogo = () => `${settings.BRANDING_URL}common/admin-app-logo.png`

export const isForAdminApp = () => location.href.includes(ADMIN_APP_PARAMETER)
