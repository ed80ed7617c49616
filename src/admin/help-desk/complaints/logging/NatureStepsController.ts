import type { Nature, SubNature } from '@/common/complaints/complaintRecord'
import { arrayOfObjectByKeyValue } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import { customerMessage } from '../customerMessage'

/** A sub-nature, or "Others", which has no id. */
type Kind = Omit<Nature, 'id'> & { id?: number }

/** The steps of the logging form: the nature, its sub-nature where it has any, and then all else. */
export class NatureStepsController extends Controller {
  nature?: Nature
  chosenSubNature?: Kind
  private complaintSubNature: SubNature[] = []

  constructor(private readonly isResident: boolean) {
    super()
  }

  get subNature(): Kind[] {
    if (!this.nature || !this.complaintSubNature.length) return []
    const own = arrayOfObjectByKeyValue(this.complaintSubNature, 'complaint_category_id', this.nature.id)
    // Despite its name, the setting takes "Others" away.
    const isBarred = this.isResident && isFlagSet(globalCons.societyConfigurations?.other_sub_category)
    return isBarred ? own : [...own, { name: 'Others' }]
  }

  get view(): 'nature' | 'sub-nature' | 'unhandled' | 'others' {
    if (!this.nature) return 'nature'
    if (isFlagSet((this.chosenSubNature ?? this.nature).unhandled)) return 'unhandled'
    return this.subNature.length && !this.chosenSubNature ? 'sub-nature' : 'others'
  }

  /** The society's message about what was chosen. */
  get remarks(): string | undefined {
    return customerMessage(this.chosenSubNature) || customerMessage(this.nature) || undefined
  }

  async getcomplaintSubCatg(): Promise<void> {
    const request = DataService.getRequest('getcomplaintsubcategory')
    const reply = await this.acceptedReply('subNatures', request, {
      isAccepted: containsList,
      failureTone: 'warning',
      place: 'panel',
    })
    if (reply) this.complaintSubNature = parseListReply<SubNature>(reply).rows
  }

  back(): void {
    if (this.chosenSubNature) this.chosenSubNature = undefined
    else this.nature = undefined
  }
}
