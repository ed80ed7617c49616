import { decoded } from '@/common/format/decoded'
import { at } from '@/common/http/address'
import { beforehand, gone } from '@/common/http/current'
import { laidOver } from '@/common/screen/laidOver'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Loaded } from '@/common/screen/Loaded'
import { withDecoded, withEncoded } from '@/common/society/jsonFields'
import type { Society } from '@/common/society/records'
import { askOnceChanged } from '@/common/ui/dialogs/backStack'
import { passes } from '@/common/ui/inputs/checks'
import { Screen } from '@/admin/shell/Screen'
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
  record?.id ? { ...withDecoded<SocietyForm>(record, ['data']), address: record.Address } : undefined

/** The society's logo, name and address. */
export class ImageUploadController extends Screen {
  readonly logo = this.has(new PictureUpload())
  /** Not the shell's copy: that may be old, and has dropped settings that it could not read. */
  readonly society = this.has(new Loaded(() => DataService.getRequest<SocietyForm>(this.path), formOf))

  /** What was loaded or saved last, once the details differ from it. */
  private stored?: SocietyForm

  private get path(): string {
    return at`society/${this.loggedinUser.societyId}`
  }

  override start(): void {
    void this.society.load()
    const changed = () => Boolean(this.stored || this.logo.image)
    this.onEnd(askOnceChanged(changed, this.discard))
  }

  edit(form: SocietyForm): void {
    this.stored ??= this.society.value
    this.society.value = form
  }

  async updateSocietyDetail(): Promise<void> {
    const form = this.society.value
    if (!form || !passes([[!form.name, LANG.PLEASE_ENTER_NAME, 'name']])) return
    const before = this.stored ?? form
    let sent = form
    const save = async () => {
      const now = await beforehand(DataService.getRequest<SocietyForm>(this.path))
      sent = laidOver(formOf(now) ?? gone(now), before, form)
      sent.Address = sent.address
      return DataService.putRequest<ApiReply<SocietyForm>>(this.path, withEncoded(sent, ['data']))
    }
    const reply = await this.send('save', save, {
      success: LANG.DETAIL_UPDATED_SUCCESSFULY,
      failure: LANG.ERROR_IN_UPDATING_DETAIL,
      kind: 'warning',
    })
    if (!reply) return
    const saved = formOf(reply.data) ?? sent
    // What was typed meanwhile is not saved yet. Where the form was discarded, nothing was.
    const typed = this.stored && this.society.value !== form ? this.society.value : undefined
    this.stored = typed && saved
    this.society.value = typed ? laidOver(saved, form, typed) : saved

    const { society } = this.shell
    const data = decoded<Society['data']>(saved.data)
    society.societyDetail = { ...saved, data: { ...data, logo: data?.logo || society.societyDetail?.data.logo } }
  }

  private discard(): void {
    this.logo.image = undefined
    if (this.stored) void this.society.load()
    this.stored = undefined
  }
}
