import type { PlanSetting } from '@/admin/billing/unit-charges/plan-settings/planSetting'
import { ELECTRICITY_PLAN, MAINTENANCE_PLAN, SAMPLE_UNITS } from '../books/plans'
import { applyFilters } from '../core/crudHandlers'
import { success, type Routes } from '../core/route'
import { DAY, timestamp } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const getPlanSettings = lakeviewOnly((): PlanSetting[] => {
  const { id: user_id, flat_no } = SAMPLE_UNITS.paidUp
  const commonFields = { user_id, flat_no, active: 1, created_at: timestamp(-40 * DAY), updated_at: null } as const
  return [
    { ...commonFields, bill_type: MAINTENANCE_PLAN, fetch_tenant: 0, custom_details: { cost_centre: 'CC-7' } },
    { ...commonFields, bill_type: ELECTRICITY_PLAN, fetch_tenant: 1, custom_details: null },
  ]
})

export const planSettingRoutes: Routes = {
  'GET main/userbilltypeconf': (call, site) => {
    const flat_like = ({ flat_no }: PlanSetting, start: string) => flat_no.startsWith(start)
    return success(
      applyFilters(getPlanSettings(site), { bill_type: 'bill_type', user_id: 'user_id', flat_like }, call, site),
    )
  },
  'POST main/userbilltypeconfbulk': ({ body }, site) => {
    const settings = getPlanSettings(site)
    for (const { user_id, flat_no, active, fetch_tenant, custom_details } of body.data as PlanSetting[]) {
      const storedSetting = settings.find((row) => row.user_id === user_id && row.bill_type === body.bill_type)
      const row = {
        user_id,
        flat_no,
        bill_type: body.bill_type,
        active,
        fetch_tenant,
        custom_details,
        updated_at: timestamp(),
      }
      if (storedSetting) Object.assign(storedSetting, row)
      else settings.push(row)
    }
    return success(undefined, 'The settings have been saved.')
  },
}
