/** A template from which the service creates a report. */
export interface CustomReport {
  id: number
  name: string
  description?: string | null
  /** "DSR" for a daily site report. */
  type: string
  /** The components, in the order in which the report shows them. */
  data?: ReportComponent[] | null
  created_at?: string
  updated_at?: string
}

/** A part of a report. The catalogue offers components. A template contains copies of them, which can be edited. */
export interface ReportComponent {
  /** "electricity", "iot", "inventory", "manpower", "wolist" or "complaint". */
  type: string
  disp_type: string
  disp_description?: string
  disabled?: boolean
  heading?: string
  row_background?: string
  /** The name of the date field that decides whether a record belongs to the period of the report. */
  date_field?: string
  summary?: boolean
  /** The columns of the component. */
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
  /** The uuid of a warehouse. */
  warehouse?: string
  /** The kind of record that can be chosen as a resource, for example "assets". */
  key?: string
  breakdown?: boolean
}

/** An asset, a category or another record whose data the report shows. */
export interface Resource {
  name: string
  resource_no: number | string
}
