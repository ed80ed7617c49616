import { natures } from '@/admin/services/deskLookUps'
import { addConstantByType } from '@/common/society/globalCons'

/** Adds the natures' names to `globalCons`, where lists of complaints look them up. */
export async function getComplaintType(): Promise<void> {
  addConstantByType([...(await natures.load())], 'complainttype', 'id')
}
