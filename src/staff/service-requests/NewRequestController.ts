import type { Nature } from '@/common/complaints/complaintRecord'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { uploadPublicFile } from '@/vantix/api/publicUpload'
import { AWS_FOLDER } from '@/vantix/records/constants'

export interface Category extends Nature {
  /** The service spells it so. */
  sub_catagory?: Nature[]
}

interface Kind {
  category: Category
  subCategory: Nature
}

/** The form with which a technician logs a request. */
export class NewRequestController extends Controller {
  kind?: Kind
  /** The common area's id, or empty. */
  societyId = ''
  description = ''
  self_assign = false
  /** `file` is the JPEG data URL that travels with the request; `url` is its copy at the document service. */
  private photo?: { file: string; url?: string }

  constructor(private readonly logged: () => void) {
    super()
  }

  /** Always the photo that would be sent, also while its upload is out or has failed. */
  get image(): string | undefined {
    return this.photo?.url ?? this.photo?.file
  }

  get isFilled(): boolean {
    return Boolean(this.description.trim() || this.photo)
  }

  async setPhoto(file: string | undefined): Promise<void> {
    this.photo = file ? { file } : undefined
    const { photo } = this
    if (!photo) return
    const reply = await this.latestResult('upload', uploadPublicFile(photo.file, AWS_FOLDER.INSTRUCTION, 'capture-'))
    photo.url = reply?.data?.url
  }

  async addComplaint(): Promise<void> {
    const { kind } = this
    if (!kind) return
    const item = this.createItem(kind)
    if (!(await this.sendWrite('log', () => DataService.postComplaintRequest('addComplaint', item)))) return
    // The place stays: one round through a building finds several things in it.
    this.clear()
    this.logged()
  }

  discard(): void {
    this.clear()
    this.societyId = ''
  }

  private createItem({ category, subCategory }: Kind) {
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

  private clear(): void {
    this.kind = undefined
    this.photo = undefined
    this.description = ''
    this.self_assign = false
  }
}
