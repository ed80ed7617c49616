// One value each, left by a screen for the next one. They lie in the cache so that they end with the session.
import { appCache } from '@/common/session/appCache'

export const dataShare = {
  sendData: (record: unknown) => appCache.put('dataShare', record),
  getData: <T>() => appCache.get<T>('dataShare'),
}

/** The push notification that was opened last. */
export const NotificationService = {
  setData: (payload: unknown) => appCache.put('openedNotification', payload),
  getData: <T>() => appCache.get<T>('openedNotification'),
}

/** A record, mostly a unit, and what goes with it, such as an amount to pay. */
export const objFromCtrl = (objCtrl: object, objCtrlItem?: unknown) => appCache.put('objCtrl', { objCtrl, objCtrlItem })

/** What `objFromCtrl` was given last. */
export const handedOver = <Obj, Item = unknown>() => appCache.get<{ objCtrl: Obj; objCtrlItem?: Item }>('objCtrl')
