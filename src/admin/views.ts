// The view of each address in routes.ts.
// Only app.ts reads this file: whatever imports it has every screen of the app in its type check.
import type { Views } from './shell/routeRecords'

export const VIEWS: Views = {
  // The frame's own
  '/login': () => import('./shell/views/Landing.vue'),
  '/more-options': () => import('./shell/views/MoreOptions.vue'),
  '/index': async () => ({ render: () => 'Hello -' }),
  '/logout': () => import('./shell/views/SignOut.vue'),
  '/unlisted/:name': () => import('./unlisted'),

  // Profile, feedback and support
  '/profile': () => import('./profile/Profile.vue'),
  '/resident/setting': () => import('./profile/Profile.vue'),
  '/feedback': () => import('./feedback/Feedback.vue'),
  '/contact-support': () => import('./support/SupportDesk.vue'),
  '/refer-user': () => import('./referrals/Refer.vue'),

  // Home
  '/dashboard': () => import('./home/AdminDashboard.vue'),
  '/admin-dashboard': () => import('./service-dashboard/ServiceDashboard.vue'),
  '/component': () => import('./home/components/Components.vue'),

  // Master dashboards and statistics
  '/stats': () => import('./meters/statistics/AdminStats.vue'),
  '/resident/stats': () => import('./meters/statistics/UserStats.vue'),
  '/master-dashboard': () => import('./master-dashboard/MasterDashboard.vue'),
  '/master': () => import('./master-dashboard/MasterDashboard.vue'),

  // Help desk
  '/complaint': () => import('./complaints/AdminComplaint.vue'),
  '/complaint-dashboard': () => import('./complaints/ComplaintDashboard.vue'),
  '/resident/complaint': () => import('./complaints/Complaint.vue'),

  // Help desk: escalation and reports
  '/complaint-escalation': () => import('./complaints/escalation/ComplaintEscalation.vue'),
  '/complaint-report': () => import('./complaints/reports/ComplaintReport.vue'),
  '/complaint-report-summary': () => import('./complaints/reports/ComplaintReportSummary.vue'),

  // Staff
  '/staff': () => import('./ground-staff/Staff.vue'),

  // Billing set-up: plans, cycles and tariffs
  '/billing-service': () => import('./billing-setup/BillingDemo.vue'),
  '/bill-type': () => import('./plans/BillType.vue'),
  '/common-configuration': () => import('./cycles/CommonConfig.vue'),
  '/billing-configuration': () => import('./tariffs/BillingConfig.vue'),

  // Billing set-up: charges of single units
  '/custom-charge': () => import('./unit-charges/custom/CustomCharges.vue'),
  '/user-billtype-config': () => import('./unit-charges/plan-settings/UserBillTypeConfig.vue'),
  '/advance-charge': () => import('./unit-charges/advances/AdvanceCharges.vue'),
  '/suspend': () => import('./unit-charges/suspensions/Suspend.vue'),
  '/unit-wise-charges': () => import('./unit-charges/individual/UnitWiseCharges.vue'),

  // Bills
  '/bill': () => import('./bills/AdminBill.vue'),

  // Bills: dashboard and reports
  '/billing-dashboard': () => import('./accounting/billing-dashboard/BillDashboard.vue'),
  '/bill-charge-report': () => import('./bill-reports/charges/BillChargeReport.vue'),
  '/payment-charge-report': () => import('./bill-reports/charges/PaymentChargeReport.vue'),
  '/bill-not-generated': () => import('./bill-reports/exceptions/BillNotGenerated.vue'),
  '/bill-proactive': () => import('./bill-reports/exceptions/BillProactive.vue'),
  '/canceled-bill': () => import('./bill-reports/exceptions/CanceledBill.vue'),
  '/delete-bill': () => import('./bill-reports/deletion/DeleteBill.vue'),
  '/report': () => import('./bill-reports/by-tower/BillsByTower.vue'),
  '/upload-pdf': () => import('./bills/upload-pdf/UploadPdf.vue'),

  // Payments
  '/payment': () => import('./payments/AdminPayment.vue'),
  '/report/payment/:type': () => import('./payments/reports/PaymentReports.vue'),

  // Meters
  '/reading': () => import('./meters/readings/AdminReading.vue'),
  '/meter-dashboard': () => import('./meters/dashboard/MeterDashboard.vue'),
  '/meter-change': () => import('./meters/registry/MeterChange.vue'),
  '/resident/reading': () => import('./meters/resident/Reading.vue'),

  // Accounting
  '/income-expense': () => import('./ledger/IncomeExpense.vue'),
  '/tax-payments': () => import('./ledger/entries/TaxPayments.vue'),
  '/accounting-period': () => import('./ledger/periods/AccountingPeriod.vue'),
  '/tally': () => import('./ledger/tally/TallyBill.vue'),

  // Accounting: reports and exports
  '/soa-report': () => import('./accounting/statements/SoaReport.vue'),
  '/gst-report': () => import('./accounting/gst-report/GstReport.vue'),

  // Residents and units
  '/user': () => import('./units/AdminUser.vue'),
  '/unit-remark': () => import('./unit-remarks/UnitRemark.vue'),
  '/society-configuration': () => import('./towers/DemoConfig.vue'),

  // Families, tenants and vehicles
  '/resident-family-member': () => import('./family/FamilyMember.vue'),
  '/resident/family-member': () => import('./family/FamilyMember.vue'),
  '/tenant-mgmt': () => import('./tenants/TenantMgmt.vue'),
  '/parking-vehicle-mgnt': () => import('./vehicles/ParkingVehicle.vue'),

  // Organisation, roles and administrators
  '/add-role-nonresident': () => import('./roles/RoleNonResident.vue'),
  '/role-right': () => import('./roles/rights/RoleRight.vue'),
  '/activate-user': () => import('./activation/ActivateUsers.vue'),
  '/activate-users': () => import('./activation/ActivateUsers.vue'),
  '/add-admin': () => import('./activation/AddAdmin.vue'),
  '/switch-mapping-user': () => import('./organisation/SwitchMappingUser.vue'),
  '/org-structure': () => import('./organisation/OrgStructure.vue'),

  // Messages
  '/message': () => import('./messages/mail/Mailbox.vue'),
  '/resident/message': () => import('./messages/mail/Mailbox.vue'),
  '/compose': () => import('./messages/mail/Compose.vue'),
  '/sms': () => import('./messages/campaigns/Campaigns.vue'),
  '/sms-message': () => import('./messages/campaigns/Campaigns.vue'),
  '/email': () => import('./messages/campaigns/Campaigns.vue'),
  '/template': () => import('./templates/Templates.vue'),

  // Notices
  '/notice': () => import('./notices/DashboardNotice.vue'),
  '/notice-old': () => import('./notices/DashboardNotice.vue'),
  '/advertisement': () => import('./notices/DashboardNotice.vue'),
  '/my-society': () => import('./notices/DashboardNotice.vue'),
  '/resident/user-notice': () => import('./notices/DashboardNotice.vue'),
  '/resident/my-society': () => import('./notices/DashboardNotice.vue'),
  '/resident/notice': () => import('./notices/ToUserNotice.vue'),
  '/usergroup-map': () => import('./groups/UserGroupMap.vue'),

  // Facilities, visitors and patrols
  '/booking': () => import('./bookings/Booking.vue'),
  '/resident/booking': () => import('./bookings/Booking.vue'),
  '/guard-patroling': () => import('./patrols/GuardPatroling.vue'),
  '/visitor/:userId?': () => import('./visitors/settings/VisitorSettings.vue'),
  '/customform': () => import('./custom-forms/builder/CustomForms.vue'),

  // Custom reports
  '/create-custom-report': () => import('./custom-reports/CustomReport.vue'),
  '/generate-report': () => import('./custom-reports/GenerateReport.vue'),

  // Settings
  '/import': () => import('./import/Import.vue'),
  '/merchant': () => import('./merchants/Merchants.vue'),
  '/logo': () => import('./pictures/Logo.vue'),
  '/setup-ui': () => import('./settings/hub/SetupUi.vue'),
  '/setting': () => import('./settings/Setting.vue'),
  '/setup': () => import('./settings/providers/Setup.vue'),
  '/register-society': () => import('./registration/RegisterSociety.vue'),

  // Setting up a site

  // A resident's home
  '/resident/user-dashboard': () => import('./resident/home/UserHome.vue'),
  '/resident/dashboard': () => import('./unit-overview/UnitOverview.vue'),
  '/resident-dashboard': () => import('./unit-overview/UnitOverview.vue'),

  // A resident's bills and payments
  '/resident/bill': () => import('./resident/bills/UserBill.vue'),
  '/resident/house-statement': () => import('./resident/bills/UserHouseStatement.vue'),
  '/resident/payment': () => import('./resident/payments/UserPayment.vue'),

  // A resident's household, passes and surveys
  '/resident/pass': () => import('./visitors/passes/CreatePass.vue'),
  '/resident/accept-reject-staff': () => import('./visitors/awaiting/AcceptRejectStaff.vue'),
  '/resident/user-staff': () => import('./household-staff/UserStaff.vue'),
  '/resident/launched-survey': () => import('./surveys/UserSurvey.vue'),
  '/resident/survey/:id?/:name?': () => import('./surveys/UserSurvey.vue'),
  '/resident/notification-details': () => import('./push/NotificationDetails.vue'),
  '/resident/notification-setting': () => import('./contacts/NotificationSetting.vue'),
}
