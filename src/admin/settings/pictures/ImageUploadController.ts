import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import { readBeforeWrite, throwRecordGone } from '@/common/http/current'
import { mergeChanges } from '@/common/screen/laidOver'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/Loaded'
import { parseJsonFields, stringifyJsonFields } from '@/common/society/jsonFields'
import type { Society } from '@/common/society/records'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { AdminScreen } from '@/admin/shell/Screen'
import { PictureUpload } from './PictureUpload'

export interface SocietyForm {
  id: number
  name: string
  Address?: string | null
  address?: string | null
  /** Further settings. A text is one that could not be read. */
  data?: unknown
}

const formOf = (record?: SocietyForm): SocietyForm | undefined =>
  record?.id ? { ...parseJsonFields<SocietyForm>(record, ['data']), address: record.Address } : undefined

/** The society's logo, name and address. */
export class ImageUploadController extends AdminScreen {
  readonly logo = this.addController(new PictureUpload())
  /** Not the shell's copy: that may be old, and has dropped settings that it could not read. */
  readonly society = this.addController(new LoadedRecord(() => DataService.getRequest<SocietyForm>(this.path), formOf))

  /** What was loaded or saved last, once the details differ from it. */
  private stored?: SocietyForm

  private get path(): string {
    return encodedPath`society/${this.loggedinUser.societyId}`
  }

  override start(): void {
    void this.society.load()
    const changed = () => Boolean(this.stored || this.logo.image)
    this.onEnd(askBeforeDiscarding(changed, this.discard))
  }

  edit(form: SocietyForm): void {
    this.stored ??= this.society.value
    this.society.value = form
  }

  async updateSocietyDetail(): Promise<void> {
    const form = this.society.value
    if (!form || !validateForm([[!form.name, LANG.PLEASE_ENTER_NAME, 'name']])) return
    const before = this.stored ?? form
    let sent = form
    const save = async () => {
      const now = await readBeforeWrite(DataService.getRequest<SocietyForm>(this.path))
      sent = mergeChanges(formOf(now) ?? throwRecordGone(now), before, form)
      sent.Address = sent.address
      return DataService.putRequest<ApiReply<SocietyForm>>(this.path, stringifyJsonFields(sent, ['data']))
    }
    const reply = await this.sendWrite('save', save, {
      successText: LANG.DETAIL_UPDATED_SUCCESSFULY,
      failureText: LANG.ERROR_IN_UPDATING_DETAIL,
      failureTone: 'warning',
    })
    if (!reply) return
    const saved = formOf(reply.data) ?? sent
    // What was typed meanwhile is not saved yet. Where the form was discarded, nothing was.
    const typed = this.stored && this.society.value !== form ? this.society.value : undefined
    this.stored = typed && saved
    this.society.value = typed ? mergeChanges(saved, form, typed) : saved

    const { society } = this.shell
    const data = parseJsonObject<Society['data']>(saved.data)
    society.societyDetail = { ...saved, data: { ...data, logo: data?.logo || society.societyDetail?.data.logo } }
  }

  private discard(): void {
    this.logo.image = undefined
    if (this.stored) void this.society.load()
    this.stored = undefined
  }
}
