import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'

/** The user's photo or the society's logo. The picker has refused a wrong or oversize file already. */
export class PictureUpload extends Controller {
  /** The picked picture, as a data URL. */
  image?: string

  saveImage(): Promise<boolean> {
    return this.upload('addPhoto', LANG.PHOTO_UPDATED_SUCCESSFULLY)
  }

  async saveLogo(): Promise<void> {
    if (!(await this.upload('addLogo', LANG.LOGO_UPDATED_SUCCESSFULLY))) return
    // Whoever has gone on meanwhile keeps what was typed, and sees the new logo at the next start.
    this.runLater('reload', 100, () => hasUnsavedChanges() || location.reload())
  }

  private async upload(path: string, success: string): Promise<boolean> {
    if (!validateForm([[!this.image, `${LANG.PLEASE_SELECT_PHOTO} !`]])) return false
    const { image } = this
    const { societyId, id: userId } = getSignedInUser()
    const request = () => DataService.postComplaintRequest(path, { file: image, societyId, userId })
    if (!(await this.sendWrite('upload', request, { successText: `${success} !` }))) return false
    if (this.image === image) this.image = undefined
    return true
  }
}
