import { settings } from '@/common/settings'

/** Opens the maintenance module, where breakdowns are logged. That module may show this page in a frame. */
export const openAddBreakdown = () => void (top!.location.href = `${settings.PPM_UI_URI}#!/ppm-asset?openBrkDwn`)
