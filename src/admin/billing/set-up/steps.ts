import { LANG } from '@/common/language/texts'
import type { SetUpStep } from '@/admin/blocks/SetUpSteps'

export const WIZARD = 'billing-service'

const STEPS = [
  [LANG.BILL, WIZARD, 'step1'],
  [LANG.BILL_FORMATE, WIZARD, 'step2'],
  [LANG.TARIFF, 'billing-configuration', 'read'],
  [LANG.BILLING_PERIOD, 'common-configuration', 'read'],
  [LANG.CUSTOMER, 'society-configuration', 'adduser'],
  [LANG.MAPPING_CUSTOMER, WIZARD, 'step6'],
  [LANG.GENERATE_BILL, WIZARD, 'step7'],
] as const

/** Those of a set-up that has just been begun. */
export const generateBillSteps = (): SetUpStep[] =>
  STEPS.map(([title, url, view], at) => ({
    id: String(at + 1),
    title,
    name: `step ${at + 1}`,
    active: !at,
    location: { url, view },
  }))
