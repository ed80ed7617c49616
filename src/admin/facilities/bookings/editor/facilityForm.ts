import { parseAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import { parseNumber, type FieldsOf } from '@/common/ui/inputs/fields'
import type { ClosedDate, Facility } from '../facility'
import { getOpenDays } from '../timetable'

export type FacilityForm = Partial<Facility>

/** The parts of a facility's `rules` and `data` that the form can change. */
export interface BookingTerms {
  rate?: number
  max_hour_per_booking?: number
  is_prepaid?: boolean
  tc_lbl?: string
}

export type PictureKind = 'Image' | 'Icon'
export type Pictures = Partial<Record<PictureKind, string>>

export const FACILITY_FIELDS: FieldsOf<FacilityForm> = {
  name: { type: 'text', label: LANG.TITLE, required: LANG.NAME_IS_REQUIRED },
  address: { type: 'text', label: LANG.ADDRESS, required: LANG.ADD_IS_REQUIRED },
  description: { type: 'lines', label: LANG.DESCRIPTION, required: LANG.DESCP_IS_REQUIRED },
}

export const createTermsFields = (canPrepay: boolean): FieldsOf<BookingTerms> => ({
  rate: { type: 'amount', label: LANG.BOOKING_PRICE, placeholder: LANG.BOOKING_RATE, min: 0 },
  max_hour_per_booking: { type: 'number', label: LANG.MAX_HOUR_PER_BOOKING, hint: LANG.MAX_HR_PER_BKG_TT, min: 0 },
  is_prepaid: {
    type: 'checkbox',
    label: LANG.IS_PREPAID_BOOKING,
    hint: canPrepay ? LANG.PREPAID_BOOKING : LANG.PREPAID_NEEDS_MERCHANT,
    disabled: !canPrepay,
  },
  tc_lbl: { type: 'lines', label: LANG.TNC },
})

export const getBookingTerms = ({ rules, data }: FacilityForm): BookingTerms => ({
  rate: parseNumber(data?.rates?.rate),
  max_hour_per_booking: parseNumber(rules?.max_hour_per_booking),
  is_prepaid: isFlagSet(rules?.is_prepaid),
  tc_lbl: rules?.tc_lbl,
})

export const getPictures = ({ image, icon }: FacilityForm): Pictures => ({ Image: image?.[0], Icon: icon || undefined })

function applyTermsToRules({ rules }: FacilityForm, { max_hour_per_booking, is_prepaid, tc_lbl }: BookingTerms) {
  if (!rules && !max_hour_per_booking && !is_prepaid && !tc_lbl) return undefined
  return { ...rules, max_hour_per_booking, is_prepaid: is_prepaid ? 1 : 0, tc_lbl }
}

/** If the form has a rate, `data` contains only this rate. Otherwise, only a stored rate is removed from `data`. */
function getDataWithRate({ data }: FacilityForm, { rate }: BookingTerms) {
  if (rate) return { rates: { method: 'per_slot', rate } }
  return parseAmount(data?.rates?.rate) ? { ...data, rates: { ...data!.rates, rate } } : data
}

const setNoAvailabilityDays = (dates?: ClosedDate[]) =>
  dates?.map((entry) => ({ ...entry, r: entry.r || LANG.BOOKING_NOT_ALLOWED_DATE }))

function stringifyUnlessText(value: unknown): string | null {
  if (value == null) return null
  return typeof value === 'string' ? value : JSON.stringify(value)
}

export function createFacilityBody(form: FacilityForm, terms: BookingTerms, { Image, Icon }: Pictures) {
  const picture = Image && JSON.stringify([Image])
  return {
    ...form,
    slot: JSON.stringify(form.slot ? Object.fromEntries(getOpenDays(form.slot)) : null),
    availability_days: stringifyUnlessText(form.availability_days),
    availability_slot: stringifyUnlessText(form.availability_slot),
    no_availability_days: stringifyUnlessText(setNoAvailabilityDays(form.no_availability_days)),
    rules: stringifyUnlessText(applyTermsToRules(form, terms)),
    data: stringifyUnlessText(getDataWithRate(form, terms)),
    icon: Icon,
    // The service expects the picture of a new facility in a different field.
    ...(form.id ? { location_id: form.id, image: picture } : { file: picture }),
  }
}
