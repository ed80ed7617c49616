import { isSameId } from '@/common/format/lookupMaps'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { visitorService } from '@/admin/services/visitorService'
import type { StaffMember } from './staffMember'

export interface Rating {
  user_id: number | string
  staff_id: number | string
  rating: number | string
  remarks?: string | null
  /** "Anonymous", or the unit number of the person who gave the rating. */
  anonymousName?: string | null
}

const ANONYMOUS = 'Anonymous'

const createRatingForm = (ownRating?: Rating) => ({
  rating: Number(ownRating?.rating) || 0,
  remarks: ownRating?.remarks ?? '',
  anonymous: ownRating?.anonymousName === ANONYMOUS,
})

export class RatingsController extends Controller {
  staff?: StaffMember
  form = createRatingForm()
  readonly allRatings = this.addController(
    new LoadedRecord(
      () => visitorService.get('getStaffRatingByStaffId', { staff_id: this.staff?.id }),
      getRowsIfList<Rating>,
    ),
  )

  constructor(private readonly onRatingSaved: () => void) {
    super()
  }

  async getMaidRating(staff = this.staff!): Promise<void> {
    this.staff = staff
    const isOwnRating = (row: Rating) => isSameId(row.user_id, getSignedInUser().id) && isSameId(row.staff_id, staff.id)
    const ratings = await this.allRatings.load()
    if (ratings) this.form = createRatingForm(ratings.find(isOwnRating))
  }

  async addOrUpdateRating(): Promise<void> {
    const { rating, remarks, anonymous } = this.form
    if (!validateForm([[!rating, LANG.FILL_IN_THIS_FIELD, 'rating']])) return
    const staff = this.staff!
    const anonymousName = anonymous ? ANONYMOUS : getSignedInUser().flat_no
    const body = { staff_id: staff.id, rating, remarks, anonymousName }
    const save = () => visitorService.post('addOrUpdateRating', body)
    if (!(await this.sendWrite(`save ${staff.id}`, save, { isAccepted: hasNoError }))) return
    this.onRatingSaved()
    if (staff === this.staff) await this.getMaidRating()
  }
}
