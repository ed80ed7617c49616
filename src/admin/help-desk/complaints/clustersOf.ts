import type { Area } from '@/common/complaints/complaintRecord'
import { parseJsonList } from '@/common/format/decoded'

/** The names of the clusters that a common area is tied to. */
export const clustersOf = (area?: Area) => parseJsonList<string>(area?.associated_with)
