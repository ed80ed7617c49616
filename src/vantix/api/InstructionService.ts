import type { Instruction, InstructionOwner } from '@/vantix/records/instruction'
import type { Draft } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

export type NewInstruction = Draft<Instruction, 'title' | 'type'>

type Owner = { ref_uuid: string; ref_type: InstructionOwner }
type StoredInstruction = Draft<Instruction, 'id'>

const defineCreateInstructionRequest = <Key extends string>(ownerKey: Key, ref_type: InstructionOwner) =>
  post<Instruction, NewInstruction & Record<Key, string>>('v3/inst', (instruction) => ({
    ...instruction,
    ref_uuid: instruction[ownerKey],
    ref_type,
  }))

export const InstructionService = createMaintenanceService({
  getInstructions: get<Instruction[], Owner>('v3/insts'),
  createInstructionCommon: post<Instruction, NewInstruction & Owner>('v3/inst'),
  createInstructionWithPm: defineCreateInstructionRequest('pm_uuid', 'PM'),
  createInstructionWithWo: defineCreateInstructionRequest('wo_uuid', 'WO'),
  createInstructionWithChecklist: defineCreateInstructionRequest('cl_uuid', 'CL'),
  updateInstruction: put<Instruction, StoredInstruction>('v3/inst'),
  deleteInstruction: deleteCall<unknown, StoredInstruction>('v3/inst'),
})
