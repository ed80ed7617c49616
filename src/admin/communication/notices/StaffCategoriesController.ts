/*
 * Holds the list of staff categories and lets the person add one through a prompt. The list is
 * created outside the controller, because the notice form reads the same rows for its choice of
 * groups. It is reloaded when the controller starts and after each successful addition.
 */
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { createLookUp } from '@/common/society/LookUpList'
import type { Constant } from '@/common/society/records'
import { openPrompt } from '@/common/ui/dialogs/ask'

/**
 * Used both to request the categories and to store a new one. If the two differed, an added
 * category would be missing from the reloaded list.
 */
const STAFF_CATEGORY_TYPE = 'FACILITY_STAFF_CATEGORY'

export const facilityCategories = createLookUp<Constant>('facilityCategories', () =>
  DataService.getRequest(DataService.addSociety('constant'), { type: STAFF_CATEGORY_TYPE }),
)

/** The categories of facility staff. On the screen, they are called groups. */
export class StaffCategoriesController extends Controller {
  override start(): void {
    void this.getResultIfLatest('categories', facilityCategories.reload())
  }

  async addFacilityCategory(): Promise<void> {
    const requiredText = `${LANG.INPUT_REQUIRED}, ${LANG.NAME}`
    const isAdded = await openPrompt({
      heading: LANG.ADD_GROUP,
      fields: {
        name: { type: 'text', label: LANG.GROUP_NAME, placeholder: LANG.ENTER_GROUP_NAME, required: requiredText },
        remarks: { type: 'text', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS },
      },
      okLabel: LANG.SAVE,
      onSave: (form) => {
        // A function, so that the request is not sent before `sendWrite` calls it. `type` follows
        // the form's values, so no field of the form can replace it.
        const addCategory = () =>
          DataService.postRequest(DataService.addSociety('constant'), { ...form, type: STAFF_CATEGORY_TYPE })
        return this.sendWrite(`add ${form.name}`, addCategory, { isAccepted: hasNoError })
      },
    })
    if (isAdded) await facilityCategories.reload()
  }
}
