import { settings } from '@/common/settings'

/** Leaves for the maintenance module, where a breakdown is logged. That may frame this page. */
export const openAddBreakdown = () => void (top!.location.href = `${settings.PPM_UI_URI}#!/ppm-asset?openBrkDwn`)
