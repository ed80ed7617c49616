import { DataService } from '@/common/http/DataService'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { createLookUp } from '@/common/society/lookUp'
import type { Constant } from '@/common/society/records'
import { askQuestion } from '@/common/ui/dialogs/ask'

const type = 'FACILITY_STAFF_CATEGORY'

export const facilityCategories = createLookUp<Constant>('facilityCategories', () =>
  DataService.getRequest(DataService.addSociety('constant'), { type }),
)

/** The groups into which the management and facility team is sorted. */
export class StaffCategoriesController extends Controller {
  override start(): void {
    void this.latestResult('categories', facilityCategories.reload())
  }

  async addFacilityCategory(): Promise<void> {
    const needed = `${LANG.INPUT_REQUIRED}, ${LANG.NAME}`
    const added = await askQuestion({
      heading: LANG.ADD_GROUP,
      fields: {
        name: { type: 'text', label: LANG.GROUP_NAME, placeholder: LANG.ENTER_GROUP_NAME, required: needed },
        remarks: { type: 'text', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS },
      },
      okLabel: LANG.SAVE,
      onSave: (form) => {
        const post = () => DataService.postRequest(DataService.addSociety('constant'), { ...form, type })
        return this.sendWrite(`add ${form.name}`, post, { isAccepted: isNoError })
      },
    })
    if (added) await facilityCategories.reload()
  }
}
