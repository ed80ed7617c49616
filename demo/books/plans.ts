import type { Plan } from '@/common/society/plan'
import type { User } from '../accounts/people'
import type { Site } from '../core/route'
import { perSite } from '../core/perSite'

export const [MAINTENANCE_PLAN, ELECTRICITY_PLAN, MANUAL_PLAN] = [1, 2, 3]

/** The owner or tenant who gets the bills of a unit. `id` is the user id. */
export type Unit = Pick<User, 'id'> & { flat_no: string }

/** Units whose accounts each show a special case. The first two belong to the demo's resident and tenant. */
export const SAMPLE_UNITS = {
  twoPlans: { id: 4, flat_no: 'A-101' },
  paidUp: { id: 6, flat_no: 'A-102' },
  inArrears: { id: 102, flat_no: 'A-103' },
  inAdvance: { id: 103, flat_no: 'A-104' },
  returnedCheque: { id: 104, flat_no: 'A-105' },
  noPlan: { id: 105, flat_no: 'A-201' },
} satisfies Record<string, Unit>

const GSTIN = '27AAATL4821K1Z5'

const E_INVOICE_CONFIG = {
  enable: 1,
  config: { token: 'demo', owner_id: 'LKV', gstin: GSTIN },
  seller_details: {
    ...{ name: 'Lakeview Residency', address: '14 Lake Road', location: 'Pune', pin: '411021' },
    ...{ state_code: '27', gstin_no: GSTIN },
  },
}

export const createSamplePlans = (): Plan[] => [
  {
    id: MAINTENANCE_PLAN,
    name: 'Maintenance',
    code: 'CAM',
    charges: ['101', '102', '103'],
    display_order: 1,
    bt_type: 'CAM',
    template_name: 'standard',
    custom_bill_config: { settings: {}, pmt_validations: { min: 1 } },
  },
  {
    id: ELECTRICITY_PLAN,
    name: 'Electricity',
    code: 'ELE',
    charges: ['201', '202'],
    display_order: 2,
    bt_type: 'ELE',
    template_name: 'metered',
    custom_bill_config: null,
  },
  {
    id: MANUAL_PLAN,
    name: 'Shop Services',
    code: 'SHOP',
    charges: ['303'],
    display_order: 3,
    bt_type: 'OTHER',
    template_name: 'invoice',
    custom_bill_config: { settings: { type: 'manual' }, irn_config: E_INVOICE_CONFIG },
  },
]

/** The GSTINs of the shops. These units get manual bills. The second shop is registered in another state. */
export const SHOP_GSTINS: Record<string, string | undefined> = {
  'C-401': '27AAPFU0939F1ZV',
  'C-402': '29AAGCB7383J1Z4',
  'C-403': undefined,
}

/** The units of the site's society. A unit is the user record of its owner or tenant. */
export const getUnits = (site: Site, users = site.users) =>
  users.filter(
    (user): user is User & Unit => user.societyId === site.societyId && Boolean(user.flat_no) && user.role !== 'member',
  )

/** Finds a unit by its user id or its unit number. */
export const findUnit = (site: Site, key: unknown) =>
  getUnits(site).find(({ id, flat_no }) => id === Number(key) || flat_no === key)

/** In the sample, A-101 and all units in tower B and cluster E have a meter of the society. */
export const isMetered = ({ id, flat_no }: Unit) => id === SAMPLE_UNITS.twoPlans.id || /^[BE]/.test(flat_no)

/** The ids of each unit's plans. The keys are user ids. */
export const planIdsByUser = perSite((site) => {
  const unitsWithPlan = getUnits(site).filter(({ id }) => id !== SAMPLE_UNITS.noPlan.id)
  const getOtherPlanIds = (unit: Unit) =>
    isMetered(unit) ? [ELECTRICITY_PLAN] : unit.flat_no in SHOP_GSTINS ? [MANUAL_PLAN] : []
  return new Map(unitsWithPlan.map((unit) => [unit.id, [MAINTENANCE_PLAN, ...getOtherPlanIds(unit)]]))
})

export const getUnitPlans = (site: Site, unit: Unit) =>
  site.society.billTypes.filter(({ id }) => planIdsByUser(site).get(unit.id)?.includes(id))
