import { settings } from '@/common/settings'

/** Leaves this app for the maintenance module, where a breakdown is logged. */
export const openAddBreakdown = () => location.assign(`${settings.PPM_UI_URI}#!/ppm-asset?openBrkDwn`)
