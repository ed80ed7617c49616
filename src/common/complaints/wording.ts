// A complaint's details as people read them, at the help desk and on a technician's phone.
import { formatDate } from '../format/dates'
import { LANG } from '../language/texts'
import type { Complaint } from './complaintRecord'

export const severities = [
  { value: 'Normal', label: LANG.NORMAL },
  { value: 'Low', label: LANG.LOW },
  { value: 'High', label: LANG.HIGH },
  { value: 'Urgent', label: LANG.URGENT },
]

/** Technicians' own requests come as "normal". */
export function getSeverityLabel({ severity }: Complaint): string {
  const wanted = severity?.toLowerCase()
  return severities.find(({ value }) => value.toLowerCase() === wanted)?.label ?? severity ?? ''
}

/** The visit that the resident would like: its day, its time or both. */
export const formatPreferredVisit = ({ probable_date, probable_time }: Complaint) =>
  [formatDate(probable_date), probable_time].filter(Boolean).join(' ')
