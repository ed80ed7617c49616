import { UPLOAD_OPTIONS, getUploadedFileAddress } from '@/common/files/publicUpload'
import { FileUpload } from '@/common/files/FileUpload'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import type { LedgerUnit } from './LedgerController'

export const EMAIL_ADDRESS_FIELDS = {
  owner_email: { type: 'email', label: LANG.OWNER_EMAIL },
  tenant_email: { type: 'email', label: LANG.TENANT_EMAIL },
  additional_email: { type: 'email', label: LANG.ADDITIONAL_EMAIL },
} as const

/** Uploads a picture of a ledger, and lets the message service e-mail it. */
export class LedgerMailController extends Controller {
  addresses: Record<keyof typeof EMAIL_ADDRESS_FIELDS, string>
  /** The picture as a data URL. */
  file_url?: string

  constructor(private readonly unit: LedgerUnit) {
    super()
    this.addresses = { owner_email: unit.email ?? '', tenant_email: unit.alt_email ?? '', additional_email: '' }
  }

  async takeScreenshot(element: HTMLElement): Promise<void> {
    const pictureRequest = import('modern-screenshot').then(({ domToPng }) =>
      domToPng(element, { backgroundColor: '#fff' }),
    )
    this.file_url = await this.getResultIfLatest('picture', pictureRequest)
  }

  async sendPicture(): Promise<boolean> {
    const email_id = Object.values(this.addresses).filter((address) => address.trim())
    const { file_url } = this
    if (!file_url || !validateForm([[!email_id.length, LANG.ONE_EMAIL_NEEDED, 'owner_email']])) return false

    const uploadPicture = () =>
      FileUpload.uploadAsdataURL(DataService.societyPath('publicupload'), file_url, String(Date.now()), 'SOA')
    let pictureUrl: string | undefined
    const uploadPictureBeforeMail = async () => {
      pictureUrl = getUploadedFileAddress(
        await this.sendWrite('upload', uploadPicture, { ...UPLOAD_OPTIONS, successText: false }),
      )
      return Boolean(pictureUrl)
    }
    const sendMail = () =>
      DataService.postMSGRequest('v2/sendemailviatemplate', {
        ...{ customer_id: getSignedInUser().societyId, email_id, file_urls: [pictureUrl] },
        ...{ action: 'SEND_LEDGER', CLIENT_ID: 1, type: 'SEND_LEDGER', tag: 'LEDGER', data: this.unit, now: false },
      })
    return Boolean(await this.sendWrite('mail', sendMail, { beforeRequest: uploadPictureBeforeMail }))
  }
}
