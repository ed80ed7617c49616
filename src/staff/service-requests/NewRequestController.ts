import type { Nature } from '@/common/complaints/complaintRecord'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { uploadPublicFile } from '@/vantix/api/publicUpload'
import { AWS_FOLDER } from '@/vantix/records/constants'

export interface Category extends Nature {
  /** The service misspells this name. */
  sub_catagory?: Nature[]
}

interface ChosenCategory {
  category: Category
  subCategory: Nature
}

/** The form with which a technician logs a service request. */
export class NewRequestController extends Controller {
  chosenCategory?: ChosenCategory
  /** The id of the selected common area, or empty. */
  societyId = ''
  description = ''
  self_assign = false
  /**
   * `file` is a JPEG data URL, which is sent with the request. `url` is the address of its uploaded copy, which is only
   * used to show the photo.
   */
  private photo?: { file: string; url?: string }

  constructor(private readonly onLogged: () => void) {
    super()
  }

  /** The photo as the form shows it: the uploaded copy, or the file itself if its upload is pending or has failed. */
  get image(): string | undefined {
    return this.photo?.url ?? this.photo?.file
  }

  get hasInput(): boolean {
    return Boolean(this.description.trim() || this.photo)
  }

  async setAndUploadPhoto(file: string | undefined): Promise<void> {
    this.photo = file ? { file } : undefined
    const { photo } = this
    if (!photo) return
    const reply = await this.getResultIfLatest(
      'upload',
      uploadPublicFile(photo.file, AWS_FOLDER.INSTRUCTION, 'capture-'),
    )
    photo.url = reply?.data?.url
  }

  async addComplaint(): Promise<void> {
    const { chosenCategory } = this
    if (!chosenCategory) return
    const body = this.createItem(chosenCategory)
    if (!(await this.sendWrite('log', () => DataService.postComplaintRequest('addComplaint', body)))) return
    // The location stays selected, because technicians often report several problems at the same place.
    this.clearAllExceptSociety()
    this.onLogged()
  }

  clearForm(): void {
    this.clearAllExceptSociety()
    this.societyId = ''
  }

  private createItem({ category, subCategory }: ChosenCategory) {
    return {
      file: this.photo?.file,
      sub_category: subCategory.name,
      complaint_type: category.id,
      description: this.description.trim() || undefined,
      constant_society_id: this.societyId || undefined,
      self_assign: this.self_assign || undefined,
      severity: 'normal',
      sub_category_id: subCategory.id,
    }
  }

  private clearAllExceptSociety(): void {
    this.chosenCategory = undefined
    this.photo = undefined
    this.description = ''
    this.self_assign = false
  }
}
