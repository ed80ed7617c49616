import { natures } from '@/admin/services/deskLookUps'
import { addConstantByType } from '@/common/society/globalCons'

/** Adds the types of complaints to `globalCons`, where the lists of complaints look up their names. */
export async function loadComplaintTypes(): Promise<void> {
  addConstantByType([...(await natures.load())], 'complainttype', 'id')
}
