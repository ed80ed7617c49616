const RESIDENT_RIGHT_KEYS = ['COM', 'BILL', 'PMT', 'MTRRDG', 'MSG', 'FBK', 'SURVEY']

const RIGHT_NAMES_BY_MODULE = {
  'Help Desk': {
    COM: 'Complaints',
    ASNCOM: 'Assign complaints',
    COMJC: 'Job cards',
    TFRCOM: 'Transfer complaints',
    CMRPT: 'Complaint reports',
    SFD: 'Staff directory',
  },
  Billing: {
    BILL: 'Bills',
    BCYL: 'Billing cycles',
    BLRPT: 'Bill reports',
    PMT: 'Payments',
    IER: 'Accounting',
    TARNS: 'Expenses',
    NMIC: 'Non-member income',
    VBIL: 'Vendor bills',
    VPMT: 'Vendor payments',
    TPM: 'Tax payments',
    MTR: 'Meters',
    MTRRDG: 'Meter readings',
  },
  Community: {
    URD: 'Units and residents',
    ORGSTR: 'Organisation',
    TENMGT: 'Tenancies',
    MSG: 'Messages',
    SMS: 'SMS',
    EML: 'E-mail',
    FBK: 'Facility booking',
    SURVEY: 'Surveys',
  },
  Maintenance: {
    PPM: 'Maintenance',
    PPM_WRK: 'Work orders',
    PPM_AST: 'Assets',
    PPM_LOC: 'Locations',
    PPM_PMS: 'Planned maintenance',
    PPM_VDR: 'Vendors',
  },
  Settings: {
    STG: 'Site settings',
    TMP: 'Templates',
    UACT: 'User activation',
    CUSRPT: 'Custom reports',
    CUSDSB: 'Dashboards',
  },
}

export const MODULES = Object.entries(RIGHT_NAMES_BY_MODULE).map(([name, rights], n) => ({
  id: n + 1,
  name,
  rights: Object.entries(rights).map(([key, name]) => ({
    key,
    name,
    is_for_resident: RESIDENT_RIGHT_KEYS.includes(key),
  })),
}))

export const SERVICE_NAMES: Record<string, string> = {
  COM: 'Help desk',
  BILL: 'Billing',
  PPM: 'Maintenance',
  VMS: 'Visitors',
  INVT: 'Inventory',
  EDSB: 'Master dashboard',
}
