import type { PPMField } from './form'

/** "file" is a photo from the camera, "document" a file from the device. */
export type InstructionType = 'checkbox' | 'text' | 'number' | 'dropdown' | 'file' | 'document'

/** A PM, a work order or a checklist. */
export type InstructionOwner = 'PM' | 'WO' | 'CL'

export interface Instruction {
  /** Updates and deletes name this, not the uuid. */
  id: number
  uuid?: string
  _ID?: number
  _LABELS?: string[]
  ref_type: InstructionOwner
  ref_uuid: string
  title: string
  type: InstructionType
  options?: string[]
  /** The answer. A check box has "1" or "0"; a photo or a document has its address. */
  result?: string | number | boolean | null
  group?: string
  order?: number
  /** A picture and a document that the author attached to explain the step. */
  image?: string | null
  file?: string | null
  /** The asset's field that the answer is tracked in. */
  data?: { fld: Pick<PPMField, 'id' | 'name' | 'col_name' | 'type'> } | null
  created_by?: number
  created_at?: string
  updated_at?: string
}

/** What an instruction's answer is checked against. */
export interface InstructionRule {
  id: number
  name: string
  type: InstructionType
  condition: string
  /** Two values with a comma between them for "between" and "not between". */
  compare?: string
  description?: string
  instruction_id?: number
  value?: string
}

/** The instruction still waits for its answer. */
export function isOpen({ type, result }: Pick<Instruction, 'type' | 'result'>): boolean {
  if (result == null || result === '') return true
  if (type === 'number') return !Number.isFinite(Number(result))
  if (type === 'checkbox') return Number(result) === 0
  return !String(result).trim() || (type !== 'text' && !result)
}
