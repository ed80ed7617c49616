import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'

/** Uploads the person's photo or the society's logo. `PhotoInput` has already checked the type and size of the file. */
export class PictureUpload extends Controller {
  /** The chosen picture, as a data URL. */
  image?: string

  saveImage(): Promise<boolean> {
    return this.uploadAndClearImage('addPhoto', LANG.PHOTO_UPDATED_SUCCESSFULLY)
  }

  async saveLogo(): Promise<void> {
    if (!(await this.uploadAndClearImage('addLogo', LANG.LOGO_UPDATED_SUCCESSFULLY))) return
    // Reloads the page to show the new logo. With unsaved changes, the logo appears at the next start instead.
    this.runLater('reload', 100, () => hasUnsavedChanges() || location.reload())
  }

  private async uploadAndClearImage(path: string, successText: string): Promise<boolean> {
    if (!validateForm([[!this.image, `${LANG.PLEASE_SELECT_PHOTO} !`]])) return false
    const { image } = this
    const { societyId, id: userId } = getSignedInUser()
    const request = () => DataService.postComplaintRequest(path, { file: image, societyId, userId })
    if (!(await this.sendWrite('upload', request, { successText: `${successText} !` }))) return false
    if (this.image === image) this.image = undefined
    return true
  }
}
