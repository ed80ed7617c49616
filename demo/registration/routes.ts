import type { RegisteredSociety } from '@/admin/settings/registration/registrationForm'
import { DEMO_OTP } from '../accounts/people'
import { acknowledge, publicHandler, refusal, success, type Handler, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

/** These societies are listed for every host name, because the demo site has only one partner. */
const societies = perSite((): (RegisteredSociety & { isDemo?: boolean })[] => [
  {
    id: 41,
    name: 'Orchid Heights',
    admin_name: 'Kiran Shetty',
    phone_no: '9820000010',
    email: 'kiran@orchid.example',
    address: '8 Hill Road, Pune',
  },
  {
    id: 42,
    name: 'Riverside Plaza',
    admin_name: 'Anil Bose',
    phone_no: '9820000042',
    email: 'office@riverside.example',
  },
])

const createHash = (id: number) => `demo-hash-${id}`

const createRegisterHandler =
  (isDemo: boolean): Handler =>
  ({ body: { name, admin_name, phone_no, email, address } }, site) => {
    const allSocieties = societies(site)
    if ([...allSocieties, ...site.users].some((other) => other.email === email))
      return refusal('This e-mail address is in use.')
    const id = nextId(allSocieties)
    allSocieties.push({ id, name, admin_name, phone_no, email, address, isDemo })
    const verificationFlags = isDemo && { verifyPhone: true, verifyEmail: true }
    return success(
      { id, hash: createHash(id), ...verificationFlags },
      'The society is registered. A code has been sent to its administrator.',
    )
  }

export const registrationRoutes: Routes = {
  'GET main/getsocietybypartner': (_, site) => success(societies(site).filter(({ isDemo }) => !isDemo)),
  'POST main/registerSociety': createRegisterHandler(false),
  'POST main/registerDemoSociety': publicHandler(createRegisterHandler(true)),
  'POST main/verifyAdminMobile': ({ body }) =>
    body.otp === DEMO_OTP && body.hash === createHash(body.id)
      ? success(undefined, 'The mobile number is verified.')
      : refusal('The code is wrong.'),
  'POST main/resendOtpAdmin': acknowledge('The code has been sent again.'),
}
