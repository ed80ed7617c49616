import { PaymentService } from '@/admin/services/PaymentService'
import { publicUpload, uploadedAddress } from '@/common/files/publicUpload'
import { decodedList } from '@/common/format/decoded'
import { current } from '@/common/http/current'
import { quietly } from '@/common/http/quietly'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { copy } from '@/common/screen/copy'
import { laidOver } from '@/common/screen/laidOver'
import { reasonsOf } from '@/common/society/reasonsOf'
import { isSet } from '@/common/society/records'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { passes } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { bookingService } from '../bookingService'
import type { Facility } from '../facility'
import { checkHr } from '../timetable'
import { facilityBody, picturesOf, termFields, termsOf } from './facilityForm'
import type { FacilityForm, PictureKind, Pictures, Terms } from './facilityForm'

const PDF = 'application/pdf'

/** A new facility, or a copy of a listed one. */
export class FacilityFormController extends Controller {
  bookingObj: FacilityForm = { type: 'AMENITY' }
  terms: Terms = {}
  pictures: Pictures = {}
  isMerchantAvailable = false
  private opened?: Facility

  /** A facility that is prepaid keeps that option, so that it can be switched off even when the merchant is gone. */
  get termFields() {
    return termFields(this.isMerchantAvailable || isSet(this.bookingObj.rules?.is_prepaid))
  }

  get isSending(): boolean {
    return ['save', 'Image', 'Icon'].some(this.busy)
  }

  async getMerchant(): Promise<void> {
    const reply = await this.newest('merchants', quietly(PaymentService.getCallMerchants()))
    this.isMerchantAvailable = decodedList(reply?.message).length > 0
  }

  open(record?: Facility): void {
    this.forget('Image', 'Icon')
    this.opened = record
    this.bookingObj = record ? copy(record) : { type: 'AMENITY' }
    this.terms = termsOf(this.bookingObj)
    this.pictures = picturesOf(this.bookingObj)
  }

  async editTimetable(): Promise<void> {
    const view = () => import('./TimetableDialog.vue')
    const slot = await openDialog(view, { timetable: this.bookingObj.slot })
    if (slot) this.bookingObj.slot = slot
  }

  checkAndAddDate(): void {
    this.bookingObj.no_availability_days = [...(this.bookingObj.no_availability_days ?? []), {}]
  }

  removeDate(index: number): void {
    this.bookingObj.no_availability_days?.splice(index, 1)
  }

  async setFile(file: File, kind: PictureKind): Promise<void> {
    const isPicture = file.type.includes('image/') || file.type === PDF
    if (!isPicture) return popupMsg({ warning: LANG.PLEASE_SELECT_THE_VALID_IMAGE_FILE })
    const reply = await this.read(kind, publicUpload(file, 'Facility', `new${Math.random()}`), {
      accepted: (reply) => Boolean(uploadedAddress(reply)),
      failure: reasonsOf,
      place: 'panel',
    })
    if (!reply) return
    this.pictures[kind] = uploadedAddress(reply)
    if (kind === 'Image') this.bookingObj.ext = file.type === PDF ? 'pdf' : undefined
  }

  clearImage(kind: PictureKind): void {
    delete this.pictures[kind]
  }

  async addFacilities(): Promise<boolean> {
    if (this.isSending || !this.isComplete()) return false
    const { opened, bookingObj, terms, pictures } = this
    const request = async () => {
      if (!opened) return bookingService.addFacility(facilityBody(bookingObj, terms, pictures))
      const now = await current(opened, bookingService.facilities())
      const body = facilityBody(
        laidOver<FacilityForm>(now, opened, bookingObj),
        laidOver(termsOf(now), termsOf(opened), terms),
        laidOver(picturesOf(now), picturesOf(opened), pictures),
      )
      return bookingService.editFacility(body)
    }
    const success = opened && LANG.FACILITY_UPDATED_SUSCESSFULLY
    const report = { accepted: isNoError, success, unanswered: LANG.FACILITY_NOT_BOOKED }
    return Boolean(await this.send('save', request, report))
  }

  private isComplete(): boolean {
    const { name, address, description, slot } = this.bookingObj
    const isFilled = passes([
      [!name, LANG.NAME_IS_REQUIRED, 'name'],
      [!address, LANG.ADD_IS_REQUIRED, 'address'],
      [!description, LANG.DESCP_IS_REQUIRED, 'description'],
    ])
    if (!isFilled) return false
    const multiError = checkHr(slot)
    popupMsg({ multiError })
    return !multiError.length
  }
}
