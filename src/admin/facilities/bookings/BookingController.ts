import { formatDateTime } from '@/common/format/dates'
import { arrayToJson, isSameId } from '@/common/format/lookupMaps'
import { waitBriefly } from '@/common/http/ignoreFailure'
import { containsList, hasNoError, getReplyMessage, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { openPrompt, confirmDeletion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { isResidentRole } from '@/admin/menu'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { BookingFormController } from './book/BookingFormController'
import { isCancelled, type Booking } from './booking'
import { bookingService } from './bookingService'
import { FacilityFormController } from './editor/FacilityFormController'
import type { Facility } from './facility'

interface UserFilter {
  user_id?: number | string
  date?: string
}

/**
 * The society's facilities and their bookings. Staff manage the facilities and book for any unit. Residents only book
 * for themselves.
 */
export class BookingController extends AdminScreen {
  /** The id of the signed-in resident. Undefined for staff, who must choose a unit for each booking. */
  readonly residentId = isResidentRole(this.loggedinUser) ? this.loggedinUser.id : undefined
  userFilter: UserFilter = {}

  readonly page = this.addController(
    new ViewStack(this.shell, {
      read: LANG.FACILITY_MANAGEMENT,
      create: LANG.ADD_NEW_FACILITY,
      update: LANG.UPDATE_FACILITY,
      book: LANG.BOOKING_FAILITY,
      userBookings: LANG.USER_BOOKINGS,
    }),
  )
  readonly allLocation = this.addController(new LoadedList<Facility>(bookingService.loadFacilities))
  readonly userAllBookings = this.addController(
    new LoadedList<Booking, UserFilter>(({ user_id, date }) => bookingService.loadUserBookings(user_id!, date)),
  )
  readonly facilityForm = this.addController(new FacilityFormController())
  readonly bookingForm = this.addController(new BookingFormController(this.residentId))

  get locations(): Record<string, string> {
    return arrayToJson(this.allLocation.rows)
  }

  override start(): void {
    if (!this.residentId) void this.facilityForm.getMerchant()
    void this.searchFacility()
  }

  async searchFacility(): Promise<void> {
    await this.allLocation.load()
  }

  editFacility(facility?: Facility): void {
    this.facilityForm.resetForm(facility)
    this.page.show(facility ? 'update' : 'create')
  }

  async addFacilities(): Promise<void> {
    if (await this.page.closeAfterSave(this.facilityForm.addFacilities())) void this.allLocation.reload()
  }

  async openDelConfirm({ id, name }: Facility): Promise<void> {
    if (await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_THIS_FACILITY, name])) await this.deleteFacility(id)
  }

  async showBookingsStatus(facility: Facility): Promise<void> {
    const { id } = facility
    const reply = await this.getAcceptedReply(`count ${id}`, bookingService.loadFacilityBookings(id), {
      isAccepted: containsList,
    })
    if (reply) facility.bookings_today = parseListReply(reply).rows.length
  }

  async openBookingPage({ id }: Facility): Promise<void> {
    this.page.show('book')
    await this.bookingForm.setLocationId(id)
  }

  async openUserBookings(): Promise<void> {
    this.page.show('userBookings')
    if (this.residentId || this.userFilter.user_id) await this.userBookings()
  }

  async userBookings(): Promise<void> {
    const user_id = this.residentId ?? this.userFilter.user_id
    if (!validateForm([[!user_id, LANG.SELECT_RESIDENT_FIRST, 'user_id']])) return
    await this.userAllBookings.load({ ...this.userFilter, user_id })
  }

  /** Staff can cancel every booking and see its details. Residents can only do this with their own bookings. */
  canManageBooking({ user_id }: Booking): boolean {
    return !this.residentId || this.page.view === 'userBookings' || isSameId(user_id, this.residentId)
  }

  canCancelBooking(booking: Booking): boolean {
    return this.canManageBooking(booking) && !isCancelled(booking)
  }

  async openConfirm(booking: Booking): Promise<void> {
    const description = [this.locations[booking.location_id], formatDateTime(booking.booking_from)]
      .filter(Boolean)
      .join(', ')
    const lines = [LANG.DO_YOU_WANT_TO_CANCEL_THIS_BOOKING, description]
    if (
      !(await openPrompt({
        heading: LANG.TITLE_WAR,
        lines,
        okLabel: LANG.PLAIN_YES,
        cancelLabel: LANG.NO,
        isDangerous: true,
      }))
    )
      return
    await openPrompt({
      heading: LANG.CANCEL_BOKING,
      fields: { remarks: { type: 'lines', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS } },
      cancelLabel: LANG.CLOSE,
      onSave: ({ remarks }) => this.cancelBooking(booking, remarks),
    })
  }

  private async cancelBooking({ id, location_id }: Booking, remarks: string): Promise<boolean> {
    const isUserBookingsView = this.page.view === 'userBookings'
    const reply = await this.sendWrite(
      `cancel ${id}`,
      () => bookingService.cancelBooking(id, { location_id, remarks }),
      {
        isAccepted: hasNoError,
        fallbackText: LANG.BOOKING_NOT_CANCELED_PLEASE_TRY_AAGIN,
        successText: (reply) => reply.data?.message ?? getReplyMessage(reply),
      },
    )
    // The bookings are also loaded again after a refusal, because somebody else may have cancelled the booking.
    this.clearBookingCount(location_id)
    await waitBriefly<unknown>(isUserBookingsView ? this.userAllBookings.reload() : this.bookingForm.reloadBookings())
    return Boolean(reply)
  }

  async bookLocation(): Promise<void> {
    const { location_id } = this.bookingForm.booking
    if (await this.bookingForm.bookLocation()) this.clearBookingCount(location_id)
  }

  private clearBookingCount(facilityId: unknown): void {
    delete this.allLocation.rows.find(({ id }) => isSameId(id, facilityId))?.bookings_today
  }

  private async deleteFacility(id: number): Promise<void> {
    const sendOptions = {
      isAccepted: hasNoError,
      successText: LANG.FACILITY_DELETED_SUCCESSFULLY,
      fallbackText: LANG.FACILITY_NOT_DELETED_PLEASE_TRY_AGAIN,
    }
    if (await this.sendWrite(`delete ${id}`, () => bookingService.deleteFacility(id), sendOptions))
      await this.allLocation.reload()
  }
}
