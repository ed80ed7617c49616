import { getLabel } from '@/admin/blocks/labels'
import { flatCategories } from '@/admin/services/flatCategories'
import { formatDate } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Fact } from '@/common/ui/fact'
import { METER_PAYMENT_LABELS, getOccupancy, type Unit } from '../unitRecord'

const getEnabledLabel = (flag?: Flag) => (flag == null ? '' : isFlagSet(flag) ? LANG.ENABLED : LANG.DISABLED)

export const getOwnerFacts = (unit: Unit): Fact[] => [
  [LANG.NAME, [unit.salutation, unit.name].filter(Boolean).join(' ')],
  [LANG.MOBILE_NO, unit.phone_no],
  [LANG.EMAIL_ID, unit.email],
  [LANG.ADDRESS, unit.address],
  [LANG.BUSINESS, isFlagSet(unit.is_business) ? LANG.PLAIN_YES : ''],
  [LANG.GSTIN, unit.gstin_no],
  [LANG.PAN_NO, unit.pan_no],
  [LANG.OWNER_LOGIN, getEnabledLabel(unit.activated)],
  [LANG.IVR, getEnabledLabel(unit.ivr_enable)],
]

export const getUnitFacts = (unit: Unit): Fact[] => [
  [LANG.UNIT_NO, unit.flat_no],
  [LANG.CLUSTER, unit.block],
  [LANG.TOWER, unit.tower],
  [LANG.FLAT_CATEGORY, flatCategories.getName(unit.flat_category)],
  [LANG.OCCUPANCY, getOccupancy(unit).label],
  [LANG.POSSESSION_DATE, formatDate(unit.possession_date)],
  [LANG.HANDOVER_DATE, formatDate(unit.handover_date)],
  [LANG.MAINTENANCE_START_DATE, formatDate(unit.maint_start_date)],
  [LANG.BILL_START_DATE, formatDate(unit.bill_start_date)],
  [LANG.CURRENT_BILL_START_DATE, formatDate(unit.current_bill_start_date)],
  [LANG.SECURITY_DEPOSIT, unit.sec_depo ? formatMoney(unit.sec_depo) : ''],
]

export const getUnitMeterFacts = (unit: Unit): Fact[] => [
  [LANG.PAYMENT_MODE, getLabel(METER_PAYMENT_LABELS, unit.is_prepaid)],
  [LANG.GRID_DEMAND_LOAD, unit.grid_demand_load],
  [LANG.DG_DEMAND_LOAD, unit.dg_demand_load],
]
