import { settings } from '@/common/settings'

/**
 * Opens the maintenance module, where breakdowns are logged. If it shows this page in a frame, `top` leaves the frame.
 */
export const openAddBreakdown = () => void (top!.location.href = `${settings.PPM_UI_URI}#!/ppm-asset?openBrkDwn`)
