import type { PPMNode } from './node'

/** A member of the staff, as the main service knows them. */
export interface Employee {
  user_id: number
  /** Of their staff record, by which others report to them. */
  staff_id?: number
  name: string
  role_name?: string
  designation_name?: string
  department_name?: string
  phone_no?: string
  email?: string
}

/** The same person in a site's maintenance graph. It is made when they are first assigned to something. */
export interface EmployeeNode {
  uuid: string
  user_id: number
  role?: string
}

export type TeamNode = PPMNode

export interface Team extends TeamNode {
  employees: EmployeeNode[]
}

/** A team comes as one row for each member, or as one without `e`. */
export interface TeamRow {
  t: TeamNode
  e?: EmployeeNode | null
}
