import { parsePayment } from '@/admin/books/payment'
import { getSignedInUser } from '@/common/session/session'

/** A society's format may name the person who has the receipt on view. */
export const createReceiptPayment = (storedPayment: object) => ({
  ...parsePayment(storedPayment),
  user_name: getSignedInUser().name,
})
