import type { PPMField } from './form'

/** "file" is a photo that is taken with the camera, "document" a file that is chosen on the device. */
export type InstructionType = 'checkbox' | 'text' | 'number' | 'dropdown' | 'file' | 'document'

/** A maintenance plan, a work order or a checklist. */
export type InstructionOwner = 'PM' | 'WO' | 'CL'

export interface Instruction {
  /** Requests that update or delete an instruction need this id, not the uuid. */
  id: number
  uuid?: string
  _ID?: number
  _LABELS?: string[]
  ref_type: InstructionOwner
  ref_uuid: string
  title: string
  type: InstructionType
  options?: string[]
  /** The answer of the technician: "1" or "0" for a check box, the address of the file for a photo or a document. */
  result?: string | number | boolean | null
  group?: string
  order?: number
  /** The author of the instruction can attach a picture (`image`) and a document (`file`) as an explanation. */
  image?: string | null
  file?: string | null
  /** The answer is also recorded in this field of the asset. */
  data?: { fld: Pick<PPMField, 'id' | 'name' | 'col_name' | 'type'> } | null
  created_by?: number
  created_at?: string
  updated_at?: string
}

/** A rule that checks the answer to an instruction. */
export interface InstructionRule {
  id: number
  name: string
  type: InstructionType
  condition: string
  /** The value to compare with. "between" and "not between" need two values, separated by a comma. */
  compare?: string
  description?: string
  instruction_id?: number
  value?: string
}

/** Returns whether the instruction has no valid answer yet. */
export function isOpen({ type, result }: Pick<Instruction, 'type' | 'result'>): boolean {
  if (result == null || result === '') return true
  if (type === 'number') return !Number.isFinite(Number(result))
  if (type === 'checkbox') return Number(result) === 0
  return !String(result).trim() || (type !== 'text' && !result)
}
