import { readPayment } from '@/admin/books/payment'
import { signedInUser } from '@/common/session/session'

/** A society's format may name the person who has the receipt on view. */
export const shownPayment = (sent: object) => ({ ...readPayment(sent), user_name: signedInUser().name })
