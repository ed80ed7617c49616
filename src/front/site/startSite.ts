import { applyBrandingIfSet } from '../branding/applyBrandingIfSet'
import { getElement } from '../page'
import { checkStoredSession } from '../sign-in/checkStoredSession'
import { bindEnquiries } from './enquiries'
import { bindSignInBox } from './signInBox'
import { startSlider } from './slider'

export async function startSite(): Promise<void> {
  bindSignInBox()
  bindEnquiries()
  startSlider(getElement('slider'))
  await Promise.all([applyBrandingIfSet(), checkStoredSession()])
}
