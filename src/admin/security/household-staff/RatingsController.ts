import { isSameId } from '@/common/format/lookupMaps'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { signedInUser } from '@/common/session/session'
import { passes } from '@/common/ui/inputs/checks'
import { visitorService } from '@/admin/services/visitorService'
import type { StaffMember } from './staffMember'

export interface Rating {
  user_id: number | string
  staff_id: number | string
  rating: number | string
  remarks?: string | null
  /** "Anonymous", or the unit of whoever rated. */
  anonymousName?: string | null
}

const ANONYMOUS = 'Anonymous'

const formOf = (own?: Rating) => ({
  rating: Number(own?.rating) || 0,
  remarks: own?.remarks ?? '',
  anonymous: own?.anonymousName === ANONYMOUS,
})

/** What residents say of one member of staff, and the form of one's own rating. */
export class RatingsController extends Controller {
  staff?: StaffMember
  form = formOf()
  readonly all = this.has(
    new Loaded(() => visitorService.get('getStaffRatingByStaffId', { staff_id: this.staff?.id }), listIn<Rating>),
  )

  constructor(private readonly rated: () => void) {
    super()
  }

  async getMaidRating(staff = this.staff!): Promise<void> {
    this.staff = staff
    const isOwn = (row: Rating) => isSameId(row.user_id, signedInUser().id) && isSameId(row.staff_id, staff.id)
    const all = await this.all.load()
    if (all) this.form = formOf(all.find(isOwn))
  }

  async addOrUpdateRating(): Promise<void> {
    const { rating, remarks, anonymous } = this.form
    if (!passes([[!rating, LANG.FILL_IN_THIS_FIELD, 'rating']])) return
    const staff = this.staff!
    const anonymousName = anonymous ? ANONYMOUS : signedInUser().flat_no
    const body = { staff_id: staff.id, rating, remarks, anonymousName }
    const save = () => visitorService.post('addOrUpdateRating', body)
    if (!(await this.send(`save ${staff.id}`, save, { accepted: isNoError }))) return
    this.rated()
    if (staff === this.staff) await this.getMaidRating()
  }
}
