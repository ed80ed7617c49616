import { applyBrandingIfSet } from '../branding/applyBrandingIfSet'
import { getElement } from '../page'
import { resumeSession } from '../sign-in/resumeSession'
import { addEnquiryFormListeners } from './enquiries'
import { addSignInBoxListeners } from './signInBox'
import { startSlider } from './slider'

export async function startSite(): Promise<void> {
  addSignInBoxListeners()
  addEnquiryFormListeners()
  startSlider(getElement('slider'))
  await Promise.all([applyBrandingIfSet(), resumeSession()])
}
