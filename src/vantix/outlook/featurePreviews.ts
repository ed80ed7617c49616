// The texts of pages that describe planned features.
import { LANG } from '@/common/language/texts'

export interface FeaturePreview {
  heading: string
  introduction?: string
  /** Shows a button that opens the work orders. */
  hasStartButton?: boolean
  sections: {
    heading?: string
    text?: string
    /** The cards are consecutive steps, so they are connected by arrows. */
    isSequence?: boolean
    cards?: [heading: string, ...lines: string[]][]
  }[]
}

export const FEATURE_PREVIEWS = {
  budget: {
    heading: LANG.BUDGET,
    introduction: LANG.BUDGET_LEAD,
    hasStartButton: true,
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
        isSequence: true,
        cards: [[LANG.DECLARE_EMERGENCY], [LANG.ALERT_EVERYONE], [LANG.RECORD_THE_ACTIONS]],
      },
    ],
  },
  audit: {
    heading: LANG.AUDIT_SERVICE,
    introduction: LANG.AUDIT_SERVICE_LEAD,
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
    introduction: LANG.INSPECTION_LEAD,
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
} satisfies Record<string, FeaturePreview>
