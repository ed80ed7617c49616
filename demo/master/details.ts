// The rows behind each service's figure. They are the company's own samples, and follow no other screen.
import type { Service } from '@/admin/dashboards/master/services'
import type { Loose } from '../core/route'
import { day, HOUR, nth, stamp, times } from '../core/sample'

const PEOPLE = ['Suresh Patil', 'Lakshmi Devi', 'Arun Yadav', 'Mohan Singh', 'Kavita Joshi', 'Sunil Rao', 'Tara Bose']
const unit = (n: number) => `${nth(['A', 'B', 'C'], n)}-${(n % 9) + 1}0${(n % 4) + 1}`

const complaint = (n: number) => ({
  number: String(4100 + n),
  unit: unit(n),
  category: nth(['Plumbing', 'Electrical', 'Lift', 'Housekeeping'], n),
  assigned_to: n % 5 === 4 ? null : nth(PEOPLE, n),
  created_at: stamp(-(n * 7.3 + 1) * HOUR),
})

/** How many rows the largest society has, and the nth of them. */
const SAMPLES: Record<Service, [count: number, row: (n: number) => Loose]> = {
  'open-complaint': [27, complaint],
  'esc-complaint': [6, (n) => ({ ...complaint(n * 4), level: (n % 3) + 1 })],
  'staff-attendence': [
    14,
    (n) => ({
      name: nth(PEOPLE, n),
      category: nth(['Security', 'Housekeeping', 'Technicians'], n),
      attendance: nth(['PRESENT', 'PRESENT', 'ABSENT', 'PRESENT', 'LEAVE'], n),
    }),
  ],
  'billing-due': [18, (n) => ({ unit: unit(n), due_since: day(-15 - n * 5), amount: (4250.5 + n * 830).toFixed(2) })],
  'ppm-notclosed': [
    9,
    (n) => ({
      task: nth(['Monthly service', 'Safety check'], n),
      asset: nth(['Lift 1', 'Generator', 'Fire pump'], n),
      due_on: day(-n),
      asset_page: `asset-${(n % 3) + 1}.html`,
    }),
  ],
  visitor: [
    23,
    (n) => ({
      name: nth(PEOPLE, n + 5),
      purpose: nth(['Guest', 'Delivery', 'Repair'], n),
      whom_to_meet: JSON.stringify([{ unit: unit(n) }]),
      tower: JSON.stringify([unit(n)[0]]),
    }),
  ],
}

export const SERVICES = Object.keys(SAMPLES) as Service[]

/** `rank` is the society's place among the company's, the largest first. */
export function rowsOf(service: Service, rank: number): Loose[] {
  const [count, row] = SAMPLES[service]
  return times(Math.floor(count / (rank * rank + 1)), row)
}

export function figureOf(service: Service, rank: number): number {
  const rows = rowsOf(service, rank)
  if (service === 'billing-due') return rows.reduce((total, { amount }) => total + Number(amount), 0)
  return rows.filter(({ attendance = 'PRESENT' }) => attendance === 'PRESENT').length
}
