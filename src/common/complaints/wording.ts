// Texts about a complaint for the help desk and the technician app.
import { formatDate } from '../format/dates'
import { LANG } from '../language/texts'
import type { Complaint } from './complaintRecord'

export const severities = [
  { value: 'Normal', label: LANG.NORMAL },
  { value: 'Low', label: LANG.LOW },
  { value: 'High', label: LANG.HIGH },
  { value: 'Urgent', label: LANG.URGENT },
]

/** Ignores upper and lower case, because the requests of technicians contain "normal" in place of "Normal". */
export function getSeverityLabel({ severity }: Complaint): string {
  const lowerCaseSeverity = severity?.toLowerCase()
  return severities.find(({ value }) => value.toLowerCase() === lowerCaseSeverity)?.label ?? severity ?? ''
}

export const formatPreferredVisit = ({ probable_date, probable_time }: Complaint) =>
  [formatDate(probable_date), probable_time].filter(Boolean).join(' ')
