import { refusal, success, type Routes } from '../core/route'

const NEWEST_APP_VERSION = 479

export const technicianRoutes: Routes = {
  'GET main/appversion': ({ query }) =>
    query.code !== 'WEB' && Number(query.version_code) < NEWEST_APP_VERSION
      ? refusal('A newer app is available.')
      : success(),
  'POST main/webappregistered': ({ body }) =>
    body.device_id ? success(undefined, 'The device has been registered.') : refusal('The device id is missing.'),
}
