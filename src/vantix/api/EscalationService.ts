import type { Escalation, EscalationLevel } from '@/vantix/records/escalation'
import type { WithUuid, Change, Draft } from '@/vantix/records/node'
import type { PMRow } from '@/vantix/records/pm'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields } from './inputSteps'

/** `uuid` identifies the PM. */
type Link = WithUuid & { escalation_uuid: string }

type NewEscalation = Draft<Escalation, 'Name' | 'type'>
type NewLevel = Draft<EscalationLevel, 'escalation_uuid' | 'level' | 'Name' | 'delay'>

const addCurrentTime = (key: string) => (record: object) => ({ ...record, [key]: Date.now() })

const UPDATE_STEPS = ['updated_by', addCurrentTime('updated_at')] as const
const CREATE_STEPS = [...UPDATE_STEPS, 'site_uuid', 'created_by', 'site_id'] as const

export const EscalationService = createMaintenanceService({
  getEscalations: get<Escalation[]>('v3/escalations', 'site_id'),
  addEscalation: post<Escalation, NewEscalation>('v3/escalation', ...CREATE_STEPS, addCurrentTime('created_at')),
  updateEscalation: put<Escalation, Change<Escalation>>('v3/escalation', ...UPDATE_STEPS),
  deleteEscalation: deleteCall<unknown, WithUuid>('v3/escalation', pickFields('uuid')),

  getAssociatedPms: get<PMRow[], WithUuid>('v3/escalation/pm', pickFields('uuid'), 'site_id'),
  associatePm: post<unknown, Link>('v3/pm/associate/escalation'),
  dissociatePm: deleteCall<unknown, Link>('v3/pm/dissociate/escalation'),

  getLevels: get<EscalationLevel[], WithUuid>('v3/escalation/levels', pickFields('uuid'), 'site_id'),
  addLevel: post<EscalationLevel, NewLevel>('v3/escalation/level', ...CREATE_STEPS),
  updateLevel: put<EscalationLevel, Change<EscalationLevel>>('v3/escalation/level', ...UPDATE_STEPS),
  deleteLevel: deleteCall<unknown, WithUuid>('v3/escalation/level', pickFields('uuid')),
})
