import { formatDate, serverTime, type When } from '@/common/format/dates'

export const sentAt = (stamp: When) => formatDate(serverTime(stamp), 'DD-MMM-YYYY HH:mm')
