import type { Escalation, EscalationLevel } from '@/vantix/records/escalation'
import type { ByUuid, Change, Draft } from '@/vantix/records/node'
import type { PMRow } from '@/vantix/records/pm'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { only } from './shapes'

/** `uuid` is the PM's. */
type Link = ByUuid & { escalation_uuid: string }

type NewEscalation = Draft<Escalation, 'Name' | 'type'>
type NewLevel = Draft<EscalationLevel, 'escalation_uuid' | 'level' | 'Name' | 'delay'>

const nowAs = (key: string) => (record: object) => ({ ...record, [key]: Date.now() })

const CHANGED = ['updated_by', nowAs('updated_at')] as const
const NEW = [...CHANGED, 'site_uuid', 'created_by', 'site_id'] as const

export const EscalationService = maintenanceService({
  getEscalations: get<Escalation[]>('v3/escalations', 'site_id'),
  addEscalation: post<Escalation, NewEscalation>('v3/escalation', ...NEW, nowAs('created_at')),
  updateEscalation: put<Escalation, Change<Escalation>>('v3/escalation', ...CHANGED),
  deleteEscalation: deleteCall<unknown, ByUuid>('v3/escalation', only('uuid')),

  getAssociatedPms: get<PMRow[], ByUuid>('v3/escalation/pm', only('uuid'), 'site_id'),
  associatePm: post<unknown, Link>('v3/pm/associate/escalation'),
  dissociatePm: deleteCall<unknown, Link>('v3/pm/dissociate/escalation'),

  getLevels: get<EscalationLevel[], ByUuid>('v3/escalation/levels', only('uuid'), 'site_id'),
  addLevel: post<EscalationLevel, NewLevel>('v3/escalation/level', ...NEW),
  updateLevel: put<EscalationLevel, Change<EscalationLevel>>('v3/escalation/level', ...CHANGED),
  deleteLevel: deleteCall<unknown, ByUuid>('v3/escalation/level', only('uuid')),
})
