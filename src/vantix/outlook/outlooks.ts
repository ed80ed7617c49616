// What the module says of the features that it does not have yet.
import { LANG } from '@/common/language/texts'

export interface Outlook {
  heading: string
  lead?: string
  /** Offers a way on to the work orders. */
  getStarted?: boolean
  sections: {
    heading?: string
    text?: string
    /** The cards are steps, joined by arrows. */
    flow?: boolean
    cards?: [heading: string, ...lines: string[]][]
  }[]
}

export const OUTLOOKS = {
  budget: {
    heading: LANG.BUDGET,
    lead: LANG.BUDGET_LEAD,
    getStarted: true,
    sections: [
      {
        cards: [
          [LANG.ORIGINAL_BUDGET, LANG.ORIGINAL_BUDGET_NOTE],
          [LANG.SUPPLEMENTS, LANG.SUPPLEMENTS_NOTE],
          [LANG.TRANSFERS, LANG.TRANSFERS_NOTE],
          [LANG.RETURNS, LANG.RETURNS_NOTE],
        ],
      },
      { cards: [[LANG.WEEKLY_BUDGET], [LANG.MONTHLY_BUDGET], [LANG.ANNUAL_BUDGET]] },
    ],
  },
  ehs: {
    heading: LANG.EHS_HEADING,
    sections: [
      {
        cards: [
          [LANG.FIRE_AND_BOMB_THREATS, LANG.FIRE_AND_BOMB_THREATS_NOTE],
          [LANG.EMPLOYEE_TRAINING, LANG.EMPLOYEE_TRAINING_NOTE],
          [LANG.HEALTH_AND_SAFETY, LANG.HEALTH_AND_SAFETY_NOTE],
        ],
      },
      {
        heading: LANG.OPERATING_PROCEDURE,
        text: LANG.OPERATING_PROCEDURE_NOTE,
        flow: true,
        cards: [[LANG.DECLARE_EMERGENCY], [LANG.ALERT_EVERYONE], [LANG.RECORD_THE_ACTIONS]],
      },
    ],
  },
  audit: {
    heading: LANG.AUDIT_SERVICE,
    lead: LANG.AUDIT_SERVICE_LEAD,
    sections: [
      {
        heading: LANG.STATEMENTS_BY_CATEGORY,
        cards: [
          [LANG.INCOME, LANG.RESIDENT_INCOME, LANG.NON_RESIDENT_INCOME],
          [LANG.EXPENSE],
          [LANG.LIABILITIES],
          [LANG.ASSETS, LANG.CASH_AND_BANK_ACCOUNT, LANG.OTHER_ASSETS],
        ],
      },
      {
        heading: LANG.FEATURES_CAPS,
        cards: [
          [LANG.ADD_GROUP, LANG.ADD_GROUP_NOTE],
          [LANG.ADD_ACCOUNT, LANG.ADD_ACCOUNT_NOTE],
          [LANG.ADD_TRANSACTION, LANG.ADD_TRANSACTION_NOTE],
          [LANG.SEARCH_TRANSACTION, LANG.SEARCH_TRANSACTION_NOTE],
          [LANG.GENERAL_LEDGER, LANG.GENERAL_LEDGER_NOTE],
          [LANG.PROFIT_AND_LOSS_STATEMENTS, LANG.PROFIT_AND_LOSS_NOTE],
          [LANG.BALANCE_SHEETS, LANG.BALANCE_SHEETS_NOTE],
          [LANG.AUTO_POSTING_FOR_BILLS, LANG.AUTO_POSTING_NOTE],
        ],
      },
    ],
  },
  inspection: {
    heading: LANG.INSPECTION.toUpperCase(),
    lead: LANG.INSPECTION_LEAD,
    sections: [
      {
        cards: [
          [LANG.ASSET_WISE_INSPECTIONS, LANG.ASSET_WISE_INSPECTIONS_NOTE],
          [LANG.TIME_WISE_INSPECTIONS, LANG.TIME_WISE_INSPECTIONS_NOTE],
          [LANG.FREQUENCY_OF_INSPECTIONS, LANG.FREQUENCY_OF_INSPECTIONS_NOTE],
          [LANG.NOTIFY_INSPECTIONS, LANG.NOTIFY_INSPECTIONS_NOTE],
          [LANG.INSPECTION_ASSIST, LANG.INSPECTION_ASSIST_NOTE],
          [LANG.INSPECTION_QR, LANG.INSPECTION_QR_NOTE],
        ],
      },
    ],
  },
} satisfies Record<string, Outlook>
