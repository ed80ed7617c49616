import type { Area } from '@/common/complaints/complaintRecord'
import { decodedList } from '@/common/format/decoded'

/** The names of the clusters that a common area is tied to. */
export const clustersOf = (area?: Area) => decodedList<string>(area?.associated_with)
