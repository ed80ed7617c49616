import type { InstructionRule, InstructionType } from '@/vantix/records/instruction'
import type { Draft } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields } from './inputSteps'

/** `id` identifies the rule. */
type Link = { id: number; instruction_id: number }

type NewRule = Draft<InstructionRule, 'name' | 'type' | 'condition'>

export const IRulesService = createMaintenanceService({
  getByType: get<InstructionRule[], { type: InstructionType }>('v3/irules', 'site_id'),
  getByInstruction: get<{ rules: InstructionRule[] }[], { id: number }>(
    'v3/instruction/irules',
    pickFields('id'),
    'site_id',
  ),
  create: post<InstructionRule, NewRule>('v3/irule', 'created_by', 'site_uuid'),
  update: put<InstructionRule, Draft<InstructionRule, 'id'>>('v3/irule', 'updated_by'),
  delete: deleteCall<unknown, InstructionRule>('v3/irules'),
  associate: post<unknown, Link>('v3/instruction/irule/associate'),
  dissociate: post<unknown, Link>('v3/instruction/irule/dissociate'),
})
