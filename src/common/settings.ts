import type { Role } from './session/sessionRecord'

/** Base addresses of the hosted services, each ending in "/". The session travels to these and nowhere else. */
export const SERVICES = [
  'SERVER_URL', // the main API
  'PPM_SERVER_URL', // maintenance
  'FORM_SERVER_URL',
  'MTR_SERV_SERVER_URL', // meters
  'PMT_SERVER_URL', // payments
  'VMS_URL', // visitors
  'MSG_URL', // messages and templates
  'DRS_SERV_URL', // documents and uploads
  'SURVEY_API_URL',
  'IOT_SERVER_URL',
  'PATROL_KPI_URL', // the figures of guards' rounds
  'MARKET_SERVER_URL',
  'LINK_SRV_URL', // short links
  'TALLY_URL', // accounting export
] as const

export type ServiceName = (typeof SERVICES)[number]

/** The settings that have a value also when a deployment leaves them out, empty or 0. */
const DEFAULTS = {
  /** "APP" inside the phone's web view. */
  APP_TYPE: 'WEB' as 'APP' | 'WEB',
  /** The roles that may sign in. An empty list admits nobody. */
  APP_ROLES: ['resident', 'member', 'admin', 'groundstaff', 'supervisor', 'tenant'] as Role[],
  /** What the update check is told about this build, and where it sends people for a newer one. */
  APP_CODE: 'WEB',
  APP_VERSION_CODE: 0,
  APP_UPDATE_URL: '/getapp',
  PUSH_SDK_URL: 'https://cdn.onesignal.com/sdks/OneSignalSDK.js',
  /** Sites that the former maintenance module at /ppm still serves. */
  OLD_SOCIETIES: [] as number[],
  /** Hosts that signing out may return to, when the sign-in page was opened with `?site=` and one of them. */
  RETURN_HOSTS: [] as string[],
  /** The public pages that labels lead to. They are outside this package. */
  PUBLIC_UI_URI: '../public/',
  /** Where the apps find each other, and the text tables. */
  DWL_UI_URL: '../admin/',
  PPM_UI_URI: '../vantix/',
  STOCK_UI_URI: '../stock/',
  PURCHASE_UI_URI: '../purchase/',
  LANG_FILE_PATH: '../admin/',
}

/** The settings that are empty when left out. They are only a type, so they add nothing to the sign-in page's size. */
interface Extras {
  /** "TECHNICIAN" leads everyone who signs in by password to the technician app. */
  APP_NAME: string
  VERSION: string
  /** Deployments' settings scripts set these two, but nothing reads them. */
  ENVIRONMENT: string
  DEBUG: boolean
  HOST_URL: string
  /** The technician app's page in the phone's store. Empty: APP_UPDATE_URL. */
  APP_STORE_URL: string
  /** The app's id at the push service. */
  APP_ONE_SINAL_ID: string
  /** The one host at which browsers subscribe to the push service. Empty: the page's own. */
  MAIN_WEB_HOST: string
  /** The message service's Basic credential. Never committed. */
  MSG_BASIC_AUTH: string
  /** Stored picture paths are relative to this. */
  AWS_S3_URL: string
  /** A service of others, which gets no session. */
  EXTERNAL_SERVER_URL: string
  /** The accounting bridge on the person's own machine. Its window is given the session. Empty: it is not offered. */
  TALLY_BRIDGE_URL: string
  /** The company and the voucher number under which the bridge posts. Empty: the defaults in tallyBridge.ts. */
  TALLY_COMPANY: string
  TALLY_VOUCHER_NUMBER: string
  /** Draws the QR codes of assets and locations. Empty: the page draws them itself. */
  QR_IMAGE_URL: string
  /** The small logo under a label's QR code. */
  LABEL_LOGO_URL: string
  /** Pages outside this package: documents, visitors, visitors' self-entry. */
  DRS_URL: string
  VMS_UI_URL: string
  VMS_SELF_VISIT_URL: string
  /** Where a society asks the operator for a report of its own. */
  SUPPORT_EMAIL: string
  /** "second" checks a stored session with the service, and knows no technician build. For phone apps. */
  SIGN_IN_SCRIPT: '' | 'second'
  /** "older" is the phone app that keeps push messages in a database. The two keys are its push service's. */
  PHONE_SHELL: '' | 'older'
  OLDER_PUSH_API_KEY: string
  OLDER_PUSH_SECRET_KEY: string
  /** The folder, ending in "/", that holds `<sub-domain>/environment.json` of each partner. Empty: no branding. */
  BRANDING_URL: string
  /** The product's own sub-domain. Every other is a partner's. */
  DWL_DOMAIN: string
  /** Where the contact page posts a lead, and the three values by which the CRM knows the form. */
  CRM_LEAD_URL: string
  CRM_ACCOUNT: string
  CRM_FORM: string
  CRM_ACTION_TYPE: string
  /** The product's public site, to which the CRM then leads. */
  PRODUCT_SITE_URL: string
  /** The contact page's captcha: its script, the class by which that finds its place, and the site's key. */
  CAPTCHA_SCRIPT_URL: string
  CAPTCHA_CLASS: string
  CAPTCHA_SITE_KEY: string
}

export type Settings = typeof DEFAULTS & Extras & Record<ServiceName, string>

/** The globals of the deployment's settings script, read when they are asked for. */
export const settings = new Proxy({} as Readonly<Settings>, {
  get: (_, name) => Reflect.get(globalThis, name) || (Reflect.get(DEFAULTS, name) ?? ''),
})
