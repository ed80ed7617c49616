import { expect, test } from 'vitest'
import { getNextStatuses } from './statuses'

const constants = [
  ...['Open', 'Hold', 'WIP', 'Resolved', 'Closed', 'Reopen', 'Cancel'].map((name) => ({ name, custom: '0' })),
  { name: 'Parts', custom: '1' },
  { name: 'A tower', type: 'tower', custom: '1' },
].map((constant, id) => ({ id, type: 'complaintstatus', ...constant }))

test.each([
  { from: 'Open', to: 'Hold WIP Closed Cancel Parts' },
  { from: 'Hold', to: 'WIP Closed Cancel Parts' },
  { from: 'WIP', to: 'Hold Closed Cancel Parts' },
  { from: 'Reopen', updateRight: 'RESCLS', to: 'Hold WIP Cancel Parts' },
  { from: 'Resolved', to: 'Open Hold WIP Resolved Closed Reopen Cancel Parts' },
  { from: 'Parts', updateRight: 'RESCLS', to: 'Open Hold WIP Resolved Reopen Cancel Parts' },
  { from: 'Closed', updateRight: 'COMREP', configuration: { reopen_complaint: '0', closed_com_job_card: 1 }, to: '' },
  { from: 'Closed', configuration: { reopen_complaint: '1' }, to: 'Reopen Parts' },
  { from: 'Cancel', configuration: { reopen_complaint: 1 }, to: '' },
  { from: 'Cancel', configuration: { closed_com_job_card: 1 }, to: 'Reopen Parts' },
  { from: 'Open', isResident: true, to: 'Hold Resolved' },
  { from: 'Closed', isResident: true, to: '' },
  { from: 'Closed', isResident: true, updateRight: 'COMREP', to: 'Reopen Resolved' },
])('%j', ({ from, to, updateRight, configuration, isResident = false }) => {
  const nextStatuses = getNextStatuses(from, {
    constants,
    configuration,
    isResident,
    hasUpdateRight: (module) => module === updateRight,
  })
  expect(nextStatuses.join(' ')).toBe(to)
})
