import type { getLandingPage } from '@/common/session/landing'

/** What a deployment's `SIGN_IN_SCRIPT` changes. */
export interface SignInScript {
  prepare(): unknown
  landing: typeof getLandingPage
  autoLogin(): unknown
}
