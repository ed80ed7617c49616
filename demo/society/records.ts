import type { Constant, SocietyConfigurations, UserEntry } from '@/common/society/records'
import { TOWERS, VILLA_TOWERS, type User } from '../accounts/people'
import { createSamplePlans } from '../books/plans'
import { createSampleNotices } from './notices'

declare module '../core/route' {
  interface Site {
    society: ReturnType<typeof createSampleSociety>
  }
}

const createConstants = (type: string, firstId: number, names: string[]): Constant[] =>
  names.map((name, n) => ({ id: firstId + n, type, name }))

export function createSampleSociety() {
  return {
    /** The society's own constants. */
    constantBySociety: [
      ...createConstants('tower', 101, [...TOWERS, ...VILLA_TOWERS]),
      ...createConstants('block', 111, [...TOWERS, 'E']),
      ...createConstants('commonarea', 121, ['Clubhouse', 'Swimming Pool', 'Basement Parking', 'Main Gate', 'Garden']),
      ...createConstants('paymentoption', 161, [
        'Bank transfer to account 0012 3456 789',
        'Cheque or cash at the estate office',
      ]),
      ...createConstants('slotlocation', 171, ['North Ramp', 'Lift Lobby']),
      ...createConstants('group', 181, ['Managing Committee', 'Pet Owners', 'Senior Citizens']),
      ...createConstants('FACILITY_STAFF_CATEGORY', 191, ['Estate Office', 'Security', 'Housekeeping']),
    ],
    /** The constants that all societies share. */
    constant: [
      ...createConstants('complaintstatus', 1, ['Open', 'WIP', 'Hold', 'Resolved', 'Closed', 'Reopen', 'Cancel']),
      { id: 8, type: 'complaintstatus', name: 'Awaiting Parts', custom: 1, order: 1 },
    ] as Constant[],
    configuration: {
      multiple_bill_type: 1,
      multi_meter: '1',
      closed_com_job_card: 0,
      reopen_complaint: 1,
      other_sub_category: 1,
      complaint_lock_time: { from: '09:00', to: '18:00' },
      panic_phone: ['9800000002'],
      panic_email: ['supervisor@demo.example'],
      custom_sms_add_comp: ['9800000001', '9800000002'],
      auto_due_reminder: '0',
      bill: '{"bal_threshold":[{"name":"Long overdue","amt":"25000","actions":["POWERCUT"]}],"bal_threshold_switch":0}',
    } as SocietyConfigurations,
    billTypes: createSamplePlans(),
    unitCategories: ['1 BHK', '2 BHK', '3 BHK', 'Villa'].map((name, n) => ({ id: n + 1, name })),
    notices: createSampleNotices(),
    /** 1 if the user is away from home. The keys are user ids. */
    homeAway: {} as Record<number, number>,
  }
}

/** A society with one tower and one bill plan. */
export function createSmallSociety(): ReturnType<typeof createSampleSociety> {
  const { constantBySociety, configuration, billTypes, ...society } = createSampleSociety()
  return {
    ...society,
    constantBySociety: [
      ...createConstants('tower', 101, ['P']),
      ...createConstants('block', 111, ['P']),
      ...constantBySociety.filter(({ type }) => type !== 'tower' && type !== 'block'),
    ],
    configuration: { ...configuration, multiple_bill_type: 0 },
    billTypes: billTypes.slice(0, 1),
    notices: [],
  }
}

export const getUnitAddress = (flat_no: string) => `${flat_no}, 14 Lake Road, Pune`

/** The record of a user in the lists from which people choose a user. */
export function toUserEntry(user: User): UserEntry {
  const { id, name, flat_no, phone_no, email, tenant, alt_name, is_vacant, handover_date = '2021-04-01' } = user
  const unit = flat_no && { display_unit_no: flat_no, handover_date }
  const occupancy = { tenant: tenant ? 1 : 0, alt_name, is_vacant: is_vacant ? 1 : 0 }
  const entry = {
    id,
    user_id: id,
    name,
    flat_no,
    phone_no,
    email,
    ...unit,
    ...occupancy,
    ...(alt_name && createTenantContacts(id)),
  }
  // Some units look like imported from a spreadsheet. They lack details, and `tenant` is a text.
  const importedFields = {
    phone_no: null,
    display_unit_no: null,
    handover_date: null,
    tenant: String(occupancy.tenant),
  }
  return id > 110 && id % 19 === 0 ? { ...entry, ...importedFields } : entry
}

export const createTenantContacts = (id: number) => ({
  alt_phone_no: String(9_700_000_000 + id),
  alt_email: `tenant${id}@example.com`,
})
