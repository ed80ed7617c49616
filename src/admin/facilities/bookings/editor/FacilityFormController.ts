import { PaymentService } from '@/admin/services/PaymentService'
import { uploadPublicFile, getUploadedFileAddress } from '@/common/files/publicUpload'
import { parseJsonList } from '@/common/format/parseJson'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { isFlagSet } from '@/common/society/records'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { bookingService } from '../bookingService'
import type { Facility } from '../facility'
import { checkHr } from '../timetable'
import { createFacilityBody, getPictures, createTermsFields, getBookingTerms } from './facilityForm'
import type { FacilityForm, PictureKind, Pictures, BookingTerms } from './facilityForm'

const PDF = 'application/pdf'

/** The form for a new facility, or for changes to an existing one. The changes are made in a copy. */
export class FacilityFormController extends Controller {
  bookingObj: FacilityForm = { type: 'AMENITY' }
  terms: BookingTerms = {}
  pictures: Pictures = {}
  isMerchantAvailable = false
  private openedFacility?: Facility

  /** The prepaid option needs a merchant account. Without one, it is disabled, unless the facility already uses it. */
  get termsFields() {
    return createTermsFields(this.isMerchantAvailable || isFlagSet(this.bookingObj.rules?.is_prepaid))
  }

  get isSending(): boolean {
    return ['save', 'Image', 'Icon'].some(this.isPending)
  }

  async getMerchant(): Promise<void> {
    const reply = await this.getResultIfLatest('merchants', ignoreFailure(PaymentService.getCallMerchants()))
    this.isMerchantAvailable = parseJsonList(reply?.message).length > 0
  }

  resetForm(facility?: Facility): void {
    this.cancelReadsAndTimers('Image', 'Icon')
    this.openedFacility = facility
    this.bookingObj = facility ? deepCopy(facility) : { type: 'AMENITY' }
    this.terms = getBookingTerms(this.bookingObj)
    this.pictures = getPictures(this.bookingObj)
  }

  async editTimetable(): Promise<void> {
    const loadDialog = () => import('./TimetableDialog.vue')
    const changedTimetable = await openDialog(loadDialog, { timetable: this.bookingObj.slot })
    if (changedTimetable) this.bookingObj.slot = changedTimetable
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
    const reply = await this.getAcceptedReply(kind, uploadPublicFile(file, 'Facility', `new${Math.random()}`), {
      isAccepted: (reply) => Boolean(getUploadedFileAddress(reply)),
      failureText: getRefusalReasons,
      place: 'panel',
    })
    if (!reply) return
    this.pictures[kind] = getUploadedFileAddress(reply)
    if (kind === 'Image') this.bookingObj.ext = file.type === PDF ? 'pdf' : undefined
  }

  clearImage(kind: PictureKind): void {
    delete this.pictures[kind]
  }

  async addFacilities(): Promise<boolean> {
    if (this.isSending || !this.validateFacility()) return false
    const { openedFacility, bookingObj, terms, pictures } = this
    const request = async () => {
      if (!openedFacility) return bookingService.addFacility(createFacilityBody(bookingObj, terms, pictures))
      const currentFacility = await findCurrentVersion(openedFacility, bookingService.loadFacilities())
      const body = createFacilityBody(
        mergeChanges<FacilityForm>(currentFacility, openedFacility, bookingObj),
        mergeChanges(getBookingTerms(currentFacility), getBookingTerms(openedFacility), terms),
        mergeChanges(getPictures(currentFacility), getPictures(openedFacility), pictures),
      )
      return bookingService.updateFacility(body)
    }
    const successText = openedFacility && LANG.FACILITY_UPDATED_SUSCESSFULLY
    const sendOptions = { isAccepted: hasNoError, successText, fallbackText: LANG.FACILITY_NOT_BOOKED }
    return Boolean(await this.sendWrite('save', request, sendOptions))
  }

  private validateFacility(): boolean {
    const { name, address, description, slot } = this.bookingObj
    const isFilled = validateForm([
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
