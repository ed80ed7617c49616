import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'
import { passes } from '@/common/ui/inputs/checks'

/** The user's photo or the society's logo. The picker has refused a wrong or oversize file already. */
export class PictureUpload extends Controller {
  /** The picked picture, as a data URL. */
  image?: string

  saveImage(): Promise<boolean> {
    return this.upload('addPhoto', LANG.PHOTO_UPDATED_SUCCESSFULLY)
  }

  async saveLogo(): Promise<void> {
    if (await this.upload('addLogo', LANG.LOGO_UPDATED_SUCCESSFULLY)) setTimeout(() => location.reload(), 100)
  }

  private async upload(path: string, success: string): Promise<boolean> {
    if (!passes([[!this.image, `${LANG.PLEASE_SELECT_PHOTO} !`]])) return false
    const { societyId, id: userId } = signedInUser()
    const request = () => DataService.postComplaintRequest(path, { file: this.image, societyId, userId })
    if (!(await this.send('upload', request, { success: `${success} !` }))) return false
    this.image = undefined
    return true
  }
}
