// This module reads texts in the chosen language as soon as it is loaded. Therefore, code that runs before the language
// is loaded must import `settings` instead.
import { LANG } from './language/texts'
import { settings } from './settings'

const ADDRESSES = {
  BASE_URL: settings.SERVER_URL,
  MTR_BASE_URL: settings.MTR_SERV_SERVER_URL,
  PMT_BASE_URL: settings.PMT_SERVER_URL,
  VMS_URL: settings.VMS_URL,
  MSG_URL: settings.MSG_URL,
  VMS_UI_URL: settings.VMS_UI_URL,
  DRS_URL: settings.DRS_URL,
  DRS_BASE_URL: settings.DRS_SERV_URL,
  PPM_SERVER_URL: settings.PPM_SERVER_URL,
  SURVEY_API_URL: settings.SURVEY_API_URL,
  FORM_SERVER_URL: settings.FORM_SERVER_URL,
  AWS_S3: settings.AWS_S3_URL,
  LOCATION: `${settings.HOST_URL}/#/`,
  APP_LOCATION: `${settings.HOST_URL}/`,
}

/** Words that the services send or expect. They are never translated. */
const SERVICE_WORDS = {
  STATUS_OK: 'success',
  STATUS_ERR: 'error',
  STATUS_WARN: 'warning',
  STATUS_INFO: 'info',
  STATUS: 'status',
  MSG_KEY: 'message',
  DATA_KEY: 'data',
  SOCIETY_KEY: 'societyId',
  ROLE_KEY: 'role',
  ID_KEY: 'id',
  AUTH_KEY: 'auth',
  USER_KEY: 'user',

  GRND_STF: 'groundstaff',
  ADMIN: 'admin',
  RESIDENT: 'resident',

  CLUSTER: 'cluster',
  FLAT_CAT: 'fc',
  SLAB: 'slab',
  OTHER_CHARGE: 'oc',
  ALL: 'ALL',
  DEBIT: 'DEBIT',
  CREDIT: 'CREDIT',
  ADVANCE: 'ADVANCE',
  PAYMENT: 'PAYMENT',
  CHARGE: 'CHARGE',
  DISCOUNT: 'DISCOUNT',
  RECHARGE: 'RECHARGE',

  MSG_BILL: 'Bill-Report!',
  MSG_PAY: 'Payment-Report!',
  MSG_HOUSE_STATMNT: 'House-Statement!',
  TENANT_DOC_TAG: 'TENANT_DOC',
  CACHE: { ALL_STAFF: 'ALL_STAFF' },
  FILE_TYPE: { PNG: 'png', JPEG: 'jpeg', JPG: 'jpg', PDF: 'pdf', GIF: 'gif', DOC: 'doc', DOCX: 'docx' },
} as const

const MESSAGE_TEXTS = {
  TITLE_SUC: LANG.TITLE_SUC,
  TITLE_ERR: LANG.TITLE_ERR,
  TITLE_MSG: LANG.TITLE_MSG,
  TITLE_WAR: LANG.TITLE_WAR,
  TITLE_INF: LANG.TITLE_INF,
  SUCCESS_MESSAGE: LANG.SUCCESS_MESSAGE,
  ERROR_MESSAGE: LANG.ERROR_MESSAGE,
  MESSAGE: LANG.MESSAGE,
  ENTER_TOWER_FLAT: LANG.ENTER_TOWER_FLAT,
  INFO: LANG.INFO_EXCLAIMED,
  MSG_NO_DATA: LANG.MSG_NO_DATA,
  MSG_NO_CNG: LANG.MSG_NO_CNG,
  MSG_NO_INPUT: LANG.MSG_NO_INPUT,
  MSG_ADD_SUC: LANG.MSG_ADD_SUC,
  MSG_UPD_SUC: LANG.MSG_UPD_SUC,
  MTR_CHD_SUC: LANG.MTR_CHD_SUC,
  MSG_TRANSACTION_FAIL: LANG.MSG_TRANSACTION_FAIL,
  MSG_DATA_EXIST: LANG.MSG_DATA_EXIST,
  MSG_INPUT_INVALID: LANG.MSG_INPUT_INVALID,
  MSG_EMAIL_SENT: LANG.MSG_EMAIL_SENT,
  FILE_EXT_ERR: LANG.FILE_EXT_ERR,
  FILE_PDF_ERR: LANG.FILE_PDF_ERR,
  SMS_SENT_SUCC: LANG.SMS_SENT_SUCC,
  ENTER_AMOUNT: LANG.ENTER_AMOUNT,
  INVALID_IMAGE: LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE,
}

const VALIDATION_PATTERNS = {
  EMAIL: /^[A-z0-9_.-]+@[A-z0-9_-]+([.][A-z0-9_-]+)+[A-z.]{1,4}$/,
  PHONE: /^[6-9][0-9]{9}$/,
  NAME: /^[a-zA-Z][a-zA-Z ]{1,256}[a-zA-Z]$/,
  USERNAME: /^[a-zA-Z ]{2}[a-zA-Z_.&\-()@#!*%$ ]{1,256}$/,
  OTNAME: /^[a-zA-Z& ]{1,256}$/,
  NUMBER: /^[0-9]{1,1000}$/,
  ALPHANUM: /^[a-zA-Z0-9 ]{1,100}$/,
  GSTIN: /^[a-zA-Z0-9]{15}$/,
  CONSNAME: /^[a-zA-Z0-9-]{1,256}$/,
}

const COM_LABEL = {
  flat_no: LANG.FLAT_NO_LABEL,
  com_no: LANG.COMPLAINT_NO,
  complaint_type: LANG.COMPLAINT_TYPE,
  status: LANG.COMPLAINT_STATUS,
  description: LANG.DESCRIPTION,
  staff_name: LANG.STAFF_NAME,
  sla: LANG.SERVICE_LEVEL_AGREEMENT,
  amount: LANG.COMPLAINT_CHARGES,
  spent_time: LANG.SPENT_TIME_IN_HOURS,
  staff_remarks: LANG.RESIDENT_FEEDBACK,
  created_at: LANG.CREATION_DATE,
  updated_at: LANG.LAST_UPDATE,
  created_by: LANG.CREATED_BY,
  updated_by: LANG.LAST_UPDATE_BY,
  rating: LANG.RATING,
  remarks: LANG.REMARKS,
  image: LANG.PHOTO,
}

const EVT_LABEL = {
  title: LANG.EVENT_NAME,
  venue: LANG.EVENT_VENUE,
  from_date: LANG.FROM_DATE,
  end_date: LANG.END_DATE,
  desciption: LANG.DESCRIPTION, // The service spells the field like this.
  remarks: LANG.REMARKS,
}

export const CONSTANTS = {
  ...ADDRESSES,
  ...SERVICE_WORDS,
  ...MESSAGE_TEXTS,
  ...VALIDATION_PATTERNS,
  COM_LABEL,
  EVT_LABEL,
} as const

export const API_URL = { USER: { TENANT_MOVE_OUT: 'moveouttenant' } } as const
