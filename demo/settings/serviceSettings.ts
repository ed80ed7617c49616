// Payment and meter settings are always saved as a whole. Single values of the society's configuration can also
// be saved.
import { LAKEVIEW } from '../accounts/people'
import { ACCOUNT_IDS } from '../books/accounts'
import { ELECTRICITY_PLAN } from '../books/plans'
import { acknowledge, refusal, success, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

const SETTINGS_SAVED = 'The settings have been saved.'

export const getSettings = perSite(({ societyId }): Record<'payment' | 'meter', AnyRecord> => ({
  payment: {
    parking_modes: ['CHEQUE'],
    accept_pmt_last_no_days: '90',
    default_account: ACCOUNT_IDS.bank,
    generate_payment_receipt: 1,
    check_duplicate_cheque: '1',
    bounce_debit_settings: { 'Insufficient funds': 500, 'Signature differs': 250 },
    meter_recharge_option: [],
    meter_recharge: [],
  },
  meter:
    societyId === LAKEVIEW
      ? { site_code: 'LKV', bill_type: String(ELECTRICITY_PLAN), max_grid_consumption: '2000', max_dg_consumption: 500 }
      : {},
}))

const createSettingsRoutes = (service: 'payment' | 'meter'): Routes => ({
  [`GET ${service}/v1/society/:society/getsettings`]: (_, site) =>
    success({ settings: JSON.stringify(getSettings(site)[service]) }),
  [`POST ${service}/v1/society/:society/setsettings`]: ({ body }, site) => {
    getSettings(site)[service] = body
    return success(undefined, SETTINGS_SAVED)
  },
})

export const documentRoutes: Routes = {
  ...createSettingsRoutes('payment'),
  ...createSettingsRoutes('meter'),
  'PUT meter/v1/society/:society/requestreadingsync': acknowledge('The latest readings have been requested.'),

  'POST main/setSocietyConfigurations': ({ body }, { society }) => {
    society.configuration = { ...body }
    return success(undefined, SETTINGS_SAVED)
  },
  'POST main/updateSocietyConfig': ({ body }, { society }) => {
    try {
      society.configuration[body.keys] = JSON.parse(body.data)
    } catch {
      return refusal('The value is not valid JSON.')
    }
    return success(society.configuration, SETTINGS_SAVED)
  },
}
