import { encodedPath } from '@/common/http/address'
import { findCurrentVersion } from '@/common/http/currentVersion'
import type { Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { askBeforeLeavingWhile } from '@/common/ui/dialogs/backStack'
import { getActiveSiteId } from '../api/AuthService'
import { VendorService } from '../api/VendorService'
import { uploadDocument } from '../forms/uploadDocument'
import type { Vendor } from '../records/asset'
import { AWS_FOLDER } from '../records/constants'
import { RecordEditor } from '../viewer/RecordEditor'

export interface VendorViewProps {
  formData: Vendor
  rights: Rights
  /** A callback instead of an event, because a viewer that was closed during a save can't emit events. */
  onSaved?: (vendor: Vendor) => unknown
}

export class VendorViewController extends Controller {
  readonly editor: RecordEditor<Vendor>

  constructor(private readonly props: VendorViewProps) {
    super()
    this.editor = this.addController(
      new RecordEditor(
        props.formData,
        (change) => VendorService.updateVendor({ ...this.editor.record, ...change }),
        () => props.onSaved?.(this.editor.record),
        (vendor) => findCurrentVersion(vendor, VendorService.getVendorBySite()),
      ),
    )
  }

  override start(): void {
    this.onEnd(askBeforeLeavingWhile(() => this.hasUnsavedEdits))
  }

  get hasUnsavedEdits(): boolean {
    return !this.editor.loading && this.editor.unsavedKeys.length > 0
  }

  get vendor(): Vendor {
    return this.editor.values
  }

  get rights(): Rights {
    return this.props.rights
  }

  /** The URL of the vendor list, because a single vendor has no URL. */
  get shareLink(): string {
    return settings.PPM_UI_URI + encodedPath`#!/site/${getActiveSiteId() ?? ''}/vendor`
  }

  /** Saves these edits, and also those that the service refused earlier. */
  async updateVendor(edits: Partial<Vendor>): Promise<void> {
    this.editor.addEdits(edits)
    await this.editor.save()
  }

  async uploadImage(file: File): Promise<void> {
    const address = await uploadDocument(file, AWS_FOLDER.VENDOR)
    if (address) await this.updateVendor({ 'Display Image': address })
  }
}
