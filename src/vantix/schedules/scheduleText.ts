import cronstrue from 'cronstrue'
import { LANG } from '@/common/language/texts'
import type { Schedule } from '../records/pm'

/** For example "Mondays | At 09:00 AM, only on Monday". */
export function formatSchedule({ Name, cron }: Pick<Schedule, 'Name' | 'cron'>): string {
  if (!cron) return LANG.SET_SCHEDULE
  return [Name, describeCron(cron)].filter(Boolean).join(' | ')
}

function describeCron(cron: string): string {
  try {
    return cronstrue.toString(cron)
  } catch {
    return cron
  }
}
