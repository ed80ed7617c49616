// All paths of the administration app with their headings. Their views are in views.ts.
import {
  BookOpen,
  Calendar,
  FileChartColumn,
  Gauge,
  Headset,
  House,
  IndianRupee,
  LayoutDashboard,
  Mail,
  Megaphone,
  ReceiptText,
  Settings,
  ShieldCheck,
  UserRound,
  Users,
  type IconNode,
} from 'lucide'
import { LANG } from '@/common/language/texts'

type Heading = readonly [text: string, icon: IconNode]
export type Route = readonly [heading: Heading, subHeading?: string]

const DASHBOARD: Heading = [LANG.DASHBOARD, LayoutDashboard]
const COMPLAINT: Heading = [LANG.COMPLAINT, Headset]
const BILLING: Heading = [LANG.BILLING, ReceiptText]
const PAYMENT: Heading = [LANG.PAYMENT, IndianRupee]
const METER: Heading = [LANG.METER, Gauge]
const ACCOUNTING: Heading = [LANG.ACCOUNTING, BookOpen]
const USERS: Heading = [LANG.USER_MANAGEMENT, Users]
const MAIL_BOX: Heading = [LANG.MAIL_BOX, Mail]
const NOTICE: Heading = [LANG.NOTICE, Megaphone]
const MY_SITE: Heading = [LANG.MY_SOCIETY, House]
const FACILITY: Heading = [LANG.FACILITY, Calendar]
const REPORT: Heading = [LANG.REPORT, FileChartColumn]
const SETTING: Heading = [LANG.SETTING, Settings]
const SETUP: Heading = [LANG.SETUP, Settings]
const PROFILE: Heading = [LANG.MY_PROFILE, UserRound]
const HOME: Heading = [LANG.HOME_SMALL, House]

export const ROUTES = {
  '/login': [HOME],
  '/more-options': [HOME, LANG.MORE_OPTIONS],
  '/index': [HOME],
  '/logout': [PROFILE, LANG.SIGN_OUT],
  '/profile': [PROFILE, LANG.MY_PROFILE],
  '/refer-user': [PROFILE, LANG.REFERRALS],
  '/feedback': [[LANG.FEEDBACK, Mail]],
  '/contact-support': [[LANG.CONTACT_SUPPORT, Headset]],
  '/unlisted/:name': [HOME, LANG.MORE_OPTIONS],

  '/dashboard': [DASHBOARD],
  '/admin-dashboard': [[LANG.SERVICE_DASHBOARD, LayoutDashboard]],
  '/master-dashboard': [DASHBOARD, LANG.MASTER_DASHBOARD],
  '/master': [DASHBOARD, LANG.MASTER_DASHBOARD],
  '/resident-dashboard': [DASHBOARD, LANG.RESIDENT_DASHBOARD],
  '/stats': [DASHBOARD, LANG.STATISTICS],

  '/complaint': [COMPLAINT, LANG.SEARCH_COMPLAINT],
  '/complaint-dashboard': [COMPLAINT, LANG.COMPLAINT_DASHBOARD],
  '/complaint-escalation': [COMPLAINT, LANG.COMPLAINT_ESCALATION],
  '/complaint-report': [COMPLAINT, LANG.REPORT],
  '/complaint-report-summary': [COMPLAINT, LANG.REPORT_SUMMARY],
  '/staff': [COMPLAINT, LANG.SEARCH_STAFF],

  '/bill': [BILLING, LANG.SEARCH_BILL],
  '/billing-dashboard': [BILLING, LANG.BILLING_DASHBOARD],
  '/bill-type': [BILLING, LANG.BILL_TYPE],
  '/user-billtype-config': [BILLING, LANG.UNIT_PLAN_SETTINGS],
  '/common-configuration': [BILLING, LANG.SEARCH_BILLING_CYCLE],
  '/billing-configuration': [BILLING, LANG.SEARCH_TARIFF],
  '/unit-wise-charges': [BILLING, LANG.INDIVIDUAL_UNIT_CHARGES],
  '/advance-charge': [BILLING, LANG.ADVANCE_CHARGES],
  '/custom-charge': [BILLING, LANG.CUSTOM_CHARGE_CONFIG],
  '/bill-proactive': [BILLING, LANG.BILL_PRO_ACTIVE],
  '/bill-not-generated': [BILLING, LANG.BILL_NOT_GENERATED_REPORT],
  '/report': [BILLING, LANG.BILL_REPORT],
  '/canceled-bill': [BILLING, LANG.CANCELED_BILL],
  '/delete-bill': [BILLING, LANG.DELETE_BILL],
  '/suspend': [BILLING, LANG.SUSPENDED_UNITS],
  '/upload-pdf': [BILLING, LANG.UPLOAD_PDF],
  '/billing-service': [BILLING, LANG.BILLING_SERVICE],

  '/payment': [PAYMENT, LANG.SEARCH_PAYMENT],
  '/report/payment/:type': [PAYMENT, LANG.PAYMENT_REPORT],

  '/reading': [METER, LANG.SEARCH_READING],
  '/meter-dashboard': [METER, LANG.METER_DASHBOARD],
  '/meter-change': [METER, LANG.SEARCH_METER],

  '/income-expense': [ACCOUNTING, LANG.ACCOUNTING],
  '/soa-report': [ACCOUNTING, LANG.RESIDENT_SOA],
  '/bill-charge-report': [ACCOUNTING, LANG.BILL_SUMMARY],
  '/payment-charge-report': [ACCOUNTING, LANG.PAYMENT_SUMMARY],
  '/gst-report': [ACCOUNTING, LANG.GST_REPORT],
  '/tax-payments': [ACCOUNTING, LANG.TAX_PAYMENTS],
  '/accounting-period': [ACCOUNTING, LANG.ACCOUNTING_PERIOD],
  '/tally': [ACCOUNTING, LANG.ACCOUNTS_EXPORT],

  '/user': [USERS, LANG.SEARCH_RESIDENT],
  '/resident-family-member': [USERS, LANG.RESIDENT_FAMILY_MEMEBER],
  '/tenant-mgmt': [USERS, LANG.TENANT_MANAGEMENT],
  '/parking-vehicle-mgnt': [USERS, LANG.PARKING_VEHICLE_MANAGEMENT],
  '/activate-user': [USERS, LANG.ACTIVATE_RESIDENT],
  '/org-structure': [USERS, LANG.ORGANIZATION_STRUCTURE],
  '/society-configuration': [USERS, LANG.SOCIETY_DATA_CONFIGURATION],
  '/add-admin': [USERS, LANG.ADD_ADMIN],
  '/switch-mapping-user': [USERS, LANG.LINKED_ACCOUNTS],
  '/add-role-nonresident': [[LANG.ROLE_GROUPS, Users], LANG.VIEW_ROLE],
  '/unit-remark': [[LANG.UNIT_REMARKS, Users], LANG.UNIT_REMARKS],

  '/message': [MAIL_BOX, LANG.MESSAGE],
  '/email': [MAIL_BOX, LANG.EMAIL],
  '/sms': [MAIL_BOX, LANG.SMS],
  '/sms-message': [MAIL_BOX, LANG.SMS],
  '/compose': [MAIL_BOX, LANG.COMPOSE],
  '/notice': [NOTICE, LANG.NOTICE_LIST],
  '/notice-old': [NOTICE, LANG.NOTICE_LIST],
  '/usergroup-map': [NOTICE, LANG.USER_GROUP],
  '/my-society': [MY_SITE],
  '/advertisement': [[LANG.ADVERTISEMENT, Megaphone]],

  '/booking': [FACILITY, LANG.FACILITY_MANAGEMENT],
  '/guard-patroling': [[LANG.PATROLLING, ShieldCheck]],

  '/generate-report': [REPORT, LANG.REPORT],
  '/create-custom-report': [[LANG.CUSTOM_REPORT, FileChartColumn], LANG.CUSTOM_REPORT],

  '/setup-ui': [[LANG.SETTINGS, Settings]],
  '/setting': [SETTING, LANG.SOCIETY_CONFIGURATION],
  '/role-right': [SETTING, LANG.ACCESS_PERMISSION],
  '/template': [SETTING, LANG.TEMPLATE],
  '/component': [SETTING, LANG.COMPONENT],
  '/activate-users': [SETTING, LANG.ACTIVATE_RESIDENT],
  '/logo': [SETTING, LANG.CHANGE_LOGO],
  '/import': [SETTING, LANG.IMPORT],
  '/merchant': [SETTING, LANG.MERCHANTS],
  '/setup': [SETUP],
  '/visitor/:userId?': [SETUP, LANG.VISITOR_CUSTOMIZE_FORM],
  '/customform': [SETUP, LANG.CUSTOM_FORM],
  '/register-society': [SETUP, LANG.REGISTER_SOCIETY],

  '/resident/user-dashboard': [DASHBOARD],
  '/resident/dashboard': [DASHBOARD, LANG.RESIDENT_DASHBOARD],
  '/resident/stats': [DASHBOARD, LANG.STATISTICS],
  '/resident/complaint': [COMPLAINT, LANG.SEARCH_COMPLAINT],
  '/resident/bill': [BILLING, LANG.SEARCH_BILL],
  '/resident/house-statement': [BILLING, LANG.HOUSE_STATEMENT],
  '/resident/payment': [PAYMENT, LANG.SEARCH_PAYMENT],
  '/resident/reading': [METER, LANG.SEARCH_READING],
  '/resident/message': [MAIL_BOX, LANG.MESSAGE],
  '/resident/notice': [NOTICE],
  '/resident/user-notice': [NOTICE, LANG.NOTICE_LIST],
  '/resident/notification-details': [NOTICE, LANG.NOTIFICATION],
  '/resident/booking': [FACILITY, LANG.FACILITY_MANAGEMENT],
  '/resident/my-society': [MY_SITE],
  '/resident/launched-survey': [MY_SITE, LANG.SURVEY],
  '/resident/survey/:id?/:name?': [MY_SITE, LANG.SURVEY],
  '/resident/pass': [HOME, LANG.VISITOR_PASS],
  '/resident/family-member': [HOME, LANG.FAMILY_MEMBERS],
  '/resident/user-staff': [HOME, LANG.STAFF],
  '/resident/accept-reject-staff': [HOME, LANG.VISITORS_AT_GATE],
  '/resident/setting': [SETTING],
  '/resident/notification-setting': [SETTING, LANG.NOTIFICATION_SETTING],
} satisfies Record<string, Route>

export type Path = keyof typeof ROUTES

export const getRoute = (path: Path): Route => ROUTES[path]

export const getScreenTitle = (path: Path) => getRoute(path)[1] || getRoute(path)[0][0]
