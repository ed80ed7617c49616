import { applyBrandingIfSet } from '../branding/applyBrandingIfSet'
import { getElement } from '../page'
import { resumeSession } from '../sign-in/resumeSession'
import { bindEnquiryForms } from './enquiries'
import { bindSignInBox } from './signInBox'
import { startSlider } from './slider'

export async function startSite(): Promise<void> {
  bindSignInBox()
  bindEnquiryForms()
  startSlider(getElement('slider'))
  await Promise.all([applyBrandingIfSet(), resumeSession()])
}
