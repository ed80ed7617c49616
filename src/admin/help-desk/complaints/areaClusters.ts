import type { Area } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/parseJson'

/** The names of the clusters to which a common area belongs. */
export const getAreaClusters = (area?: Area) => parseJsonList<string>(area?.associated_with)
