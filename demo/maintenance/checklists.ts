import type { InstructionType } from '@/vantix/records/instruction'
import type { AnyRecord, Routes } from '../core/route'
import { getFileUrl, getSamplePhotoUrl } from '../files/routes'
import { bySiteIdHoldingUuid, addNode, listNodes, deleteNode, updateNode } from './handlers'

/** `answer` is the step's result in finished work orders. */
export type Step = [title: string, type: InstructionType, answer: string | number, details?: AnyRecord]

export const getDocumentAddress = (name: string) => getFileUrl(`samples/${name}.pdf`)

export const inGroup = (group: string, ...steps: Step[]) =>
  steps.map(([title, type, answer, details]): Step => [title, type, answer, { group, ...details }])

export const CHECKLISTS = {
  'Electrical isolation': inGroup(
    'Isolation',
    ['Switch off, lock and tag the supply', 'checkbox', '1', { file: getDocumentAddress('Lock-out-procedure') }],
    ['Prove the circuit dead', 'checkbox', '1'],
    ['Number of the work permit', 'text', 'EL-0233'],
  ),
  'Pump inspection': inGroup(
    'Pump',
    ['Check the gland for leaks', 'checkbox', '1', { image: getSamplePhotoUrl('Gland packing') }],
    ['Noise of the bearings', 'dropdown', 'Quiet', { options: ['Quiet', 'Humming', 'Grinding'] }],
    ['Motor current (A)', 'number', 11.4],
  ),
  'Leaving the site': inGroup(
    'Before you leave',
    ['Guards are back in place and tools are removed', 'checkbox', '1'],
    ['Photo of the cleaned work area', 'file', getSamplePhotoUrl('Work area')],
  ),
} satisfies Record<string, Step[]>

export const checklistRoutes: Routes = {
  'GET ppm/v3/checklist': listNodes('CHECKLIST', bySiteIdHoldingUuid),
  'POST ppm/v3/checklist': addNode('CHECKLIST', 'Checklist added.'),
  'PUT ppm/v3/checklist': updateNode('CHECKLIST', 'Checklist updated.'),
  'DELETE ppm/v3/checklist': deleteNode('CHECKLIST', 'Checklist deleted.'),
}
