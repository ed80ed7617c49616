import type { Labels } from '@/admin/blocks/labels'
import type { Basis } from '@/admin/books/charge'
import { LANG } from '@/common/language/texts'

export const CHARGE_BASIS_LABELS: Record<Basis, string> = {
  FIXED: LANG.FIXED_AMOUNT,
  AREA: LANG.AREA,
  GRID: LANG.GRID,
  DG: LANG.DG,
  'GRID-LOAD': LANG.BASIS_GRID_LOAD,
  'DG-LOAD': LANG.BASIS_DG_LOAD,
  INTEREST: LANG.BASIS_INTEREST,
  'DELAYED-DUE': LANG.BASIS_DELAYED_DUE,
  FORMULA: LANG.FORMULA,
  BILL: LANG.BASIS_OTHER_BILL,
}

export const APPLICABILITY_LABELS: Labels = { ALL: LANG.ALL, INDIVIDUAL: LANG.INDIVIDUAL }

export const FREQUENCY_LABELS: Labels = {
  PERCYCLE: LANG.ONCE_PER_CYCLE,
  MONTHLY: LANG.MONTHLY,
  QUARTERLY: LANG.QUARTERLY,
  YEARLY: LANG.YEARLY,
}

export const FACTOR_LABELS: Labels = { CYCLE: LANG.CYCLE, DAY: LANG.DAY, MONTH: LANG.MONTH, YEAR: LANG.YEAR }

export const CHARGE_TYPE_LABELS: Labels = { SERVICE: LANG.SERVICE_ITEM, GOODS: LANG.CHARGE_TYPE_GOODS }

export const SLAB_TYPE_LABELS: Labels = { STEPPED: LANG.SLABS_STEPPED, WHOLE: LANG.SLABS_WHOLE }

export const SLAB_BASIS_LABELS: Labels = {
  AREA: CHARGE_BASIS_LABELS.AREA,
  'GRID-LOAD': CHARGE_BASIS_LABELS['GRID-LOAD'],
  'DG-LOAD': CHARGE_BASIS_LABELS['DG-LOAD'],
}

export const intMethodList: Partial<Record<Basis, Labels>> = {
  INTEREST: {
    int_on_outstanding: LANG.INT_ON_OUTSTANDING,
    int_on_outstanding_simple: LANG.INT_ON_OUTSTANDING_SIMPLE,
    int_on_outstanding_during_cycle: LANG.INT_ON_OUTSTANDING_DURING_CYCLE,
    int_credit_bill_date_compounding: LANG.INT_COMPOUND_ON_BILL_DATE,
    int_cmpnd_mon_on_mon: LANG.INT_COMPOUND_MONTH_ON_MONTH,
    int_one_time_exceed_due: LANG.INT_ONE_TIME_EXCEED_DUE,
    int_credit_bill_due_date: LANG.INT_ON_BILL_DUE_DATE,
    interest_1: `${LANG.BASIS_INTEREST} 1`,
    int_credit_bill_date: LANG.INT_ON_CREDIT_BILL_DATE,
    int_latest_due_from_last_bill: LANG.INT_ON_LATEST_DUE,
    int_on_unpaid_amount: LANG.INT_ON_UNPAID_AMOUNT,
  },
  'DELAYED-DUE': { due_on_prev_cur_bill: LANG.DUE_ON_PREVIOUS_BILL, due_on_unpaid_amount: LANG.INT_ON_UNPAID_AMOUNT },
}
