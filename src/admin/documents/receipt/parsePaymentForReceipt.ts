import { parsePayment } from '@/admin/books/payment'
import { getSignedInUser } from '@/common/session/session'

/** Adds the name of the signed-in person, because a society's receipt format may print it. */
export const parsePaymentForReceipt = (storedPayment: object) => ({
  ...parsePayment(storedPayment),
  user_name: getSignedInUser().name,
})
