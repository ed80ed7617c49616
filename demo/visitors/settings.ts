import { societyNameOf } from '../accounts/people'
import { createCrudHandlers } from '../core/collection'
import { success, type AnyRecord, type Routes } from '../core/route'
import { perSite } from '../core/share'

const AT = 'visitor/v1/society/:site'

const gate = perSite((site): { feature: AnyRecord } => ({
  feature: {
    set_message: `Welcome to ${societyNameOf(site)}.`,
    file_attachment: '/demo/files/samples/site-map.png',
    biomax_host: 'https://doors.demo.example',
    biomax_api_key: 'demo-key',
    biomax_sr_no: null,
    send_otp: 1,
  },
}))

const purposes = perSite(() =>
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

const register = createCrudHandlers(purposes, { name: 'purpose', filters: { type: 'type' } })

export const visitorSettingRoutes: Routes = {
  [`GET ${AT}/getsetting`]: (_, site) => success(gate(site).feature),
  [`POST ${AT}/setsetting`]: ({ body }, site) => success((gate(site).feature = body), 'The settings have been saved.'),
  [`POST ${AT}/societyparking`]: ({ body }) => success(body, 'The parking figures have been saved.'),
  [`GET ${AT}/getconstants`]: register.list(),
  [`POST ${AT}/setconstants`]: (call, site) => (call.body.id ? register.update : register.add)(call, site),
  [`DELETE ${AT}/constants`]: register.remove,
}
