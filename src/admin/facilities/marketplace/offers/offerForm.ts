import { parseAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import type { Offer } from '../market'

export type OfferForm = Partial<Offer> & { showprofile?: boolean }

export const OFFER_FIELDS: FieldsOf<OfferForm> = {
  name: { type: 'text', label: LANG.NAME, required: true },
  price: { type: 'amount', label: LANG.PRICE },
  price_off: { type: 'amount', label: LANG.DISCOUNT },
  description: { type: 'lines', label: LANG.DESCRIPTION, required: true },
}

export const SELLER_FIELDS: FieldsOf<OfferForm> = {
  seller_name: { type: 'text', label: LANG.NAME },
  seller_phone: { type: 'phone', label: LANG.PHONE },
  seller_address: { type: 'text', label: LANG.ADDRESS },
  showprofile: { type: 'checkbox', label: LANG.SHOW_SELLER_INFORMATION, isVisible: ({ uuid }) => !uuid },
}

export function createOfferParam(form: OfferForm, images: string[]) {
  const { uuid, name, price, description } = form
  const price_off = form.price_off ?? 0
  return {
    name,
    price: uuid ? (price ?? '') : price || '',
    price_off,
    percent_off: parseAmount(price) ? (parseAmount(price_off) * 100) / parseAmount(price) : null,
    rating: uuid ? undefined : '',
    images: uuid ? form.images : images,
    seller_name: form.seller_name || '',
    seller_phone: form.seller_phone || '',
    seller_address: form.seller_address || '',
    description,
    show_seller_information: uuid ? undefined : form.showprofile,
  }
}
