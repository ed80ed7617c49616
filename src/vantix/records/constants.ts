export const FORM_TYPE = {
  LOCATION: 'LOCATION_FORM',
  WORK_ORDER: 'WORK_ORDER_FORM',
  BREAKDOWN: 'BREAKDOWN_FORM',
  ASSET: 'ASSET_FORM',
  VENDOR: 'VENDOR_FORM',
  PM: 'PM_FORM',
  EMPLOYEE: 'EMPLOYEE_FORM',
  INVENTORY: 'INVENTORY_FORM',
  READING: 'READING_FORM',
  PM_IMPORT: 'PM_IMPORT_FORM',
  ITEM_FORM: 'ITEM_FORM',
  COMPLIANCE: 'COMPLIANCE_FORM',
  AMC_FORM: 'AMC_FORM',
  LOG: 'LOG',
  AMC_IMPORT: 'AMC_IMPORT_FORM',
  COMPLIANCE_IMPORT: 'COMPLIANCE_IMPORT_FORM',
} as const

export const INVOICE_FORM = 'INVOICE_FORM'

/** The folders in which the document service stores uploads. */
export const AWS_FOLDER = {
  ASSET: 'asset',
  TASK: 'task',
  INSTRUCTION: 'instruction',
  COMMENT: 'comment',
  VENDOR: 'vendor',
} as const

export const COMPLIANCESTATUS = ['ACTIVE', 'OPEN', 'COMPLETED', 'EXPIRED', 'CANCELLED'] as const

export const AMCSTATUS = ['ACTIVE', 'OPEN', 'EXPIRED', 'CANCELLED'] as const

const SHARED_SCREEN_PATHS = {
  DASHBOARD: '#!/ppm-dashboard',
  GET_STARTED: '#!/get-started',
  LOCATION: '#!/location',
  MY_WORK_ORDER: '#!/my-work-order',
} as const

export const PPM_CONSTANT = {
  FORM_TYPE,
  AWS_FOLDER,
  FIELD: { TAG: 'asset_common_property' },
  PATH: { ...SHARED_SCREEN_PATHS, WORK_ORDER: '#!/work-order' },
  KEYS: { PPM_SITE: 'ppm_site' },
  STATUS: { ERROR: 'error', SUCCESS: 'success', WARNING: 'warning', INFO: 'info' },
  UPLOAD_FILE_EXT: ['jpeg', 'jpg', 'png', 'pdf'],
} as const

export const STOCK_CONSTANT = {
  ...PPM_CONSTANT,
  FORM_TYPE: { ITEM_FORM: 'ITEM_FORM', VENDOR: 'VENDOR_FORM', ITEM_IMPORT: 'ITEM_IMPORT_FORM' },
  AWS_FOLDER: { ITEM_IMG: 'item_image', TASK: 'task', INSTRUCTION: 'instruction' },
  FIELD: { TAG: 'inventory_item_property' },
  PATH: { ...SHARED_SCREEN_PATHS, INVENTORY: '#!/inventory' },
} as const

/**
 * The form types of the running app, and the tag with which the service finds the app's custom fields. The stock and
 * purchase apps replace these values.
 */
export const COMMON: { FIELD: { TAG: string }; FORM_TYPES: readonly string[] } = {
  FIELD: { TAG: PPM_CONSTANT.FIELD.TAG },
  FORM_TYPES: [...Object.values(FORM_TYPE), INVOICE_FORM],
}
