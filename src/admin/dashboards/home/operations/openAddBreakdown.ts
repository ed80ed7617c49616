import { settings } from '@/common/settings'

/**
 * Opens the maintenance module, in which breakdowns are logged. The home screen may be in a frame of that module, so
 * `top` is needed to replace the whole page.
 */
export const openAddBreakdown = () => void (top!.location.href = `${settings.PPM_UI_URI}#!/ppm-asset?openBrkDwn`)
