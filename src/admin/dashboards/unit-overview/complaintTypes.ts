import { natures } from '@/admin/services/deskLookUps'
import { addConstantByType } from '@/common/society/globalCons'

/** Lists of complaints find the name of a nature among the site's constants. */
export async function getComplaintType(): Promise<void> {
  addConstantByType([...(await natures.load())], 'complainttype', 'id')
}
