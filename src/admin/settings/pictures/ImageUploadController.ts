import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { loadOrThrow, throwRecordGone } from '@/common/http/currentVersion'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { parseJsonFields, stringifyJsonFields } from '@/common/society/jsonFields'
import type { Society } from '@/common/society/records'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { PictureUpload } from './PictureUpload'

export interface SocietyForm {
  id: number
  name: string
  Address?: string | null
  address?: string | null
  /** Further settings. If this is a text, it could not be parsed. */
  data?: unknown
}

const toSocietyForm = (record?: SocietyForm): SocietyForm | undefined =>
  record?.id ? { ...parseJsonFields<SocietyForm>(record, ['data']), address: record.Address } : undefined

/** The society's logo, name and address. */
export class ImageUploadController extends AdminScreen {
  readonly logo = this.addController(new PictureUpload())
  /** Loaded again here, because the shell's copy may be outdated, and lacks settings that could not be parsed. */
  readonly society = this.addController(
    new LoadedRecord(() => DataService.getRequest<SocietyForm>(this.societyPath), toSocietyForm),
  )

  /** The society as it was last loaded or saved. Undefined while the form has no unsaved changes. */
  private societyBeforeEdits?: SocietyForm

  private get societyPath(): string {
    return encodedPath`society/${this.loggedinUser.societyId}`
  }

  override start(): void {
    void this.society.load()
    const hasChanges = () => Boolean(this.societyBeforeEdits || this.logo.image)
    this.onEnd(askBeforeDiscarding(hasChanges, this.discardEdits))
  }

  setEditedSociety(form: SocietyForm): void {
    this.societyBeforeEdits ??= this.society.value
    this.society.value = form
  }

  async updateSocietyDetail(): Promise<void> {
    const form = this.society.value
    if (!form || !validateForm([[!form.name, LANG.PLEASE_ENTER_NAME, 'name']])) return
    const formBefore = this.societyBeforeEdits ?? form
    let sentForm = form
    const save = async () => {
      const currentRecord = await loadOrThrow(DataService.getRequest<SocietyForm>(this.societyPath))
      sentForm = mergeChanges(toSocietyForm(currentRecord) ?? throwRecordGone(currentRecord), formBefore, form)
      sentForm.Address = sentForm.address
      return DataService.putRequest<ApiReply<SocietyForm>>(this.societyPath, stringifyJsonFields(sentForm, ['data']))
    }
    const reply = await this.sendWrite('save', save, {
      successText: LANG.DETAIL_UPDATED_SUCCESSFULY,
      failureText: LANG.ERROR_IN_UPDATING_DETAIL,
      failureTone: 'warning',
    })
    if (!reply) return
    const savedForm = toSocietyForm(reply.data) ?? sentForm
    // The person may have edited the form during the save. These edits stay, unless the person has discarded them.
    const formWithLaterEdits = this.societyBeforeEdits && this.society.value !== form ? this.society.value : undefined
    this.societyBeforeEdits = formWithLaterEdits && savedForm
    this.society.value = formWithLaterEdits ? mergeChanges(savedForm, form, formWithLaterEdits) : savedForm

    const { society } = this.shell
    const data = parseJsonObject<Society['data']>(savedForm.data)
    society.societyDetail = { ...savedForm, data: { ...data, logo: data?.logo || society.societyDetail?.data.logo } }
  }

  private discardEdits(): void {
    this.logo.image = undefined
    if (this.societyBeforeEdits) void this.society.load()
    this.societyBeforeEdits = undefined
  }
}
