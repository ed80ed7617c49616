import type { landing } from '@/common/session/landing'

/** What a deployment's `SIGN_IN_SCRIPT` changes. */
export interface SignInScript {
  prepare(): unknown
  landing: typeof landing
  autoLogin(): unknown
}
