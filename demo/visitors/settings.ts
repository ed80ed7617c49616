import { getSocietyName } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

const SOCIETY_PATH = 'visitor/v1/society/:site'

const gateSettings = perSite((site): { feature: AnyRecord } => ({
  feature: {
    set_message: `Welcome to ${getSocietyName(site)}.`,
    file_attachment: '/demo/files/samples/site-map.png',
    biomax_host: 'https://doors.demo.example',
    biomax_api_key: 'demo-key',
    biomax_sr_no: null,
    send_otp: 1,
  },
}))

const visitPurposes = perSite(() =>
  ['Guest', 'Delivery', 'Cab', 'Guest', 'Interview'].map((key, n) => {
    return {
      id: n + 1,
      key,
      value: key.toLowerCase(),
      order: 1,
      type: n < 3 ? 'GUARD_REGISTRATION' : 'SELF_REGISTRATION',
    }
  }),
)

const purposeHandlers = createCrudHandlers(visitPurposes, { name: 'purpose', filters: { type: 'type' } })

export const visitorSettingRoutes: Routes = {
  [`GET ${SOCIETY_PATH}/getsetting`]: (_, site) => success(gateSettings(site).feature),
  [`POST ${SOCIETY_PATH}/setsetting`]: ({ body }, site) =>
    success((gateSettings(site).feature = body), 'The settings have been saved.'),
  [`POST ${SOCIETY_PATH}/societyparking`]: ({ body }) => success(body, 'The parking figures have been saved.'),
  [`GET ${SOCIETY_PATH}/getconstants`]: purposeHandlers.list(),
  [`POST ${SOCIETY_PATH}/setconstants`]: (call, site) =>
    (call.body.id ? purposeHandlers.update : purposeHandlers.add)(call, site),
  [`DELETE ${SOCIETY_PATH}/constants`]: purposeHandlers.remove,
}
