/** The template from which the service builds a report. */
export interface CustomReport {
  id: number
  name: string
  description?: string | null
  /** "DSR" for a daily site report. */
  type: string
  /** In the order of the report. */
  data?: ReportComponent[] | null
  created_at?: string
  updated_at?: string
}

/** An entry of the catalogue. A template holds copies, which are edited there. */
export interface ReportComponent {
  /** "electricity", "iot", "inventory", "manpower", "wolist" or "complaint". */
  type: string
  disp_type: string
  disp_description?: string
  disabled?: boolean
  heading?: string
  row_background?: string
  /** The date by which its rows are chosen. */
  date_field?: string
  summary?: boolean
  /** Its columns. */
  display_params?: DisplayParam[]
  option?: ComponentOption
}

export interface DisplayParam {
  key: string
  name?: string
  unit?: string
}

interface ComponentOption {
  resources?: Resource[]
  meter_type?: string
  /** The kind of IoT reading. */
  type?: string
  /** A uuid. */
  warehouse?: string
  /** What kind of record the resources are. */
  key?: string
  breakdown?: boolean
}

/** A record that a component reports on. */
export interface Resource {
  name: string
  resource_no: number | string
}
