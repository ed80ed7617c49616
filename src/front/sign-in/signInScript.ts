import type { getLandingPage } from '@/common/session/landing'

/** The parts of the sign-in page that the deployment setting `SIGN_IN_SCRIPT` changes. */
export interface SignInScript {
  prepare(): unknown
  getLandingPage: typeof getLandingPage
  autoLogin(): unknown
}
