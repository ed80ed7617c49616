import type { Area } from '@/common/complaints/complaintRecord'
import { decoded } from '@/common/format/decoded'

/** The names of the clusters that a common area is tied to. */
export function clustersOf(area?: Area): string[] {
  const clusters = decoded<string[]>(area?.associated_with)
  return Array.isArray(clusters) ? clusters : []
}
