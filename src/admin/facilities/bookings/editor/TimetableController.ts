import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { checkHr, days, getNextTimeSlot, hrErrorCheck, type Timetable } from '../timetable'

/** Edits a copy of a timetable, so that cancelling the dialog changes nothing. */
export class TimetableController extends Controller {
  readonly slot: Timetable
  errors: string[] = []

  constructor(slot: Timetable = {}) {
    super()
    this.slot = deepCopy(slot)
  }

  initKey(day: string, avl: boolean): void {
    this.slot[day] = { avl, hrs: [{}] }
  }

  checkAndAddHr(day: string): void {
    const { hrs } = this.slot[day]!
    this.errors = hrs.flatMap((row) => hrErrorCheck(day, row))
    if (!this.errors.length) hrs.push(getNextTimeSlot(hrs.at(-1)))
  }

  checkAndRemoveHr(day: string, index: number): void {
    const { hrs } = this.slot[day]!
    hrs.splice(index, 1)
    if (!hrs.length) hrs.push({})
  }

  copySlotInAllDays(day: string): void {
    const copiedDay = this.slot[day]!
    for (const other of Object.keys(days)) this.slot[other] = deepCopy(copiedDay)
  }

  validateHr(): boolean {
    this.errors = checkHr(this.slot)
    return !this.errors.length
  }
}
