import type { getLandingPage } from '@/common/session/landing'

/** The functions of the sign-in page that have two versions. The deployment setting `SIGN_IN_SCRIPT` selects one. */
export interface SignInScript {
  prepare(): unknown
  getLandingPage: typeof getLandingPage
  autoLogin(): unknown
}
