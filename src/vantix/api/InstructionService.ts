import type { Instruction, InstructionOwner } from '@/vantix/records/instruction'
import type { Draft } from '@/vantix/records/node'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'

export type NewInstruction = Draft<Instruction, 'title' | 'type'>

type Owner = { ref_uuid: string; ref_type: InstructionOwner }
type Known = Draft<Instruction, 'id'>

/** The owner's uuid travels twice: under its own key, and as `ref_uuid`. */
const createFor = <Key extends string>(key: Key, ref_type: InstructionOwner) =>
  post<Instruction, NewInstruction & Record<Key, string>>('v3/inst', (one) => ({
    ...one,
    ref_uuid: one[key],
    ref_type,
  }))

export const InstructionService = maintenanceService({
  getInstructions: get<Instruction[], Owner>('v3/insts'),
  createInstructionCommon: post<Instruction, NewInstruction & Owner>('v3/inst'),
  createInstructionWithPm: createFor('pm_uuid', 'PM'),
  createInstructionWithWo: createFor('wo_uuid', 'WO'),
  createInstructionWithChecklist: createFor('cl_uuid', 'CL'),
  updateInstruction: put<Instruction, Known>('v3/inst'),
  deleteInstruction: deleteCall<unknown, Known>('v3/inst'),
})
