// The times in these records are milliseconds since 1970. Other records contain them as text.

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
  /** A number of minutes, as text. */
  delay: string
  user_ids?: number[] | null
  /** Email addresses, separated by commas. */
  alert_emails?: string
  updated_at?: number
}
