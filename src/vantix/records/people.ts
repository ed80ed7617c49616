import type { PPMNode } from './node'

/** An employee, as the main service returns them. */
export interface Employee {
  user_id: number
  /** The id of the employee's staff record. Other employees refer to their supervisor by this id. */
  staff_id?: number
  name: string
  role_name?: string
  designation_name?: string
  department_name?: string
  phone_no?: string
  email?: string
}

/** The employee's record in the maintenance service, which is created with their first assignment. */
export interface EmployeeNode {
  uuid: string
  user_id: number
  role?: string
}

export type TeamNode = PPMNode

export interface Team extends TeamNode {
  employees: EmployeeNode[]
}

/** A reply contains one row for each member of a team. A team without members has a single row, without `e`. */
export interface TeamRow {
  t: TeamNode
  e?: EmployeeNode | null
}
