import { num } from '@/common/format/numbers'
import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { createPieChart } from './charts'
import { Widgets } from './Widgets'

type MissingContacts = Partial<Record<'not_email' | 'not_alt_email' | 'not_phone' | 'not_alt_phone_no', Amount>>

/** The slices overlap. For example, a vacant unit is also counted as an owner's unit. */
function createUnitCountChart(missingContacts: MissingContacts) {
  const { count, tenantCount = 0, vacantCount = 0 } = globalCons
  const slices = [
    { label: LANG.OWNERS, value: count.resident - tenantCount },
    { label: LANG.TENANTS, value: tenantCount, isPulledOut: true },
    { label: LANG.VACANTS, value: vacantCount },
    { label: LANG.OWNERS_WITHOUT_EMAIL, value: num(missingContacts.not_email) || 0, isPulledOut: true },
    { label: LANG.TENANTS_WITHOUT_EMAIL, value: num(missingContacts.not_alt_email) || 0 },
    { label: LANG.OWNERS_WITHOUT_PHONE, value: num(missingContacts.not_phone) || 0, isPulledOut: true },
    { label: LANG.TENANTS_WITHOUT_PHONE, value: num(missingContacts.not_alt_phone_no) || 0 },
  ]
  return createPieChart({ kind: 'doughnut', title: LANG.UNIT_COUNT_TITLE, slices })
}

/** Counts owners and tenants, those without an email address, and those without a phone number. */
export class UnitWidgets extends Widgets {
  notAvailEMCount: MissingContacts = {}
  showUDChrt = false

  readonly unitDetailsChart = this.createWidget({
    chartId: 'piechart_units',
    request: () => DataService.getRequest('getusersnotavailemailphonecount'),
    handleReply: ({ data = {} }: ApiReply<MissingContacts>) => {
      this.showUDChrt = true
      return (this.notAvailEMCount = data)
    },
    createChart: createUnitCountChart,
  })

  override start(): void {
    this.loadInBackground(this.unitDetailsChart())
  }
}
