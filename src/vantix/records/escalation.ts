// Unlike all others, these records carry their times as milliseconds since 1970.

export interface Escalation {
  uuid: string
  Name: string
  Description?: string
  type: 'PM' | 'AMC' | 'Compliance'
  active: boolean
  created_by?: number
  created_at?: number
  updated_by?: number
  updated_at?: number
}

export interface EscalationLevel {
  uuid: string
  escalation_uuid: string
  level: number
  Name: string
  /** Minutes, as text. */
  delay: string
  user_ids?: number[] | null
  /** Separated by commas. */
  alert_emails?: string
  updated_at?: number
}
