import { LANG } from '@/common/language/texts'
import type { SetUpStep } from '@/admin/blocks/SetUpSteps'

export const WIZARD_ROUTE = 'billing-service'

const STEPS = [
  [LANG.BILL, WIZARD_ROUTE, 'step1'],
  [LANG.BILL_FORMATE, WIZARD_ROUTE, 'step2'],
  [LANG.TARIFF, 'billing-configuration', 'read'],
  [LANG.BILLING_PERIOD, 'common-configuration', 'read'],
  [LANG.CUSTOMER, 'society-configuration', 'adduser'],
  [LANG.MAPPING_CUSTOMER, WIZARD_ROUTE, 'step6'],
  [LANG.GENERATE_BILL, WIZARD_ROUTE, 'step7'],
] as const

export const generateBillSteps = (): SetUpStep[] =>
  STEPS.map(([title, url, view], at) => ({
    id: String(at + 1),
    title,
    name: `step ${at + 1}`,
    active: !at,
    location: { url, view },
  }))
