import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import type { AdminUserController } from '../AdminUserController'
import type { Unit } from '../unitRecord'

/** What can be done to the unit on view, as far as the person may do it. */
export function unitMenu(screen: AdminUserController, record: Unit) {
  const { may, unit, passwords, serialNumbers } = screen
  const [vacant, activated] = [isFlagSet(record.is_vacant), isFlagSet(record.activated)]
  return [
    { label: LANG.LAST_BILL, shown: true, run: () => unit.openLastBill(record.id) },
    { label: LANG.LAST_PAYMENT, shown: true, run: () => unit.openLastPayment(record.id) },
    { label: LANG.ADD_PAYMENT, shown: screen.hasPermission('PMT', 'C'), run: () => screen.enterFor(record, 'payment') },
    {
      label: LANG.ADD_READING,
      shown: screen.hasPermission('MTRRDG', 'C'),
      run: () => screen.enterFor(record, 'reading'),
    },
    { label: LANG.UNIT_HISTORY, shown: true, run: () => unit.showUnitHistory(record) },
    {
      label: vacant ? LANG.MARK_OCCUPIED : LANG.MARK_VACANT,
      shown: may.update,
      run: () => unit.markVacant(record, vacant ? 0 : 1),
    },
    {
      label: activated ? LANG.DISABLE_LOGIN : LANG.ENABLE_LOGIN,
      shown: may.update,
      run: () => unit.openLoginDisableConfirm(record, activated ? 0 : 1),
    },
    { label: LANG.CHANGE_PASSWORD, shown: may.update, run: () => passwords.changePassword(record) },
    { label: LANG.GENERATE_SERIAL_NO, shown: may.update, run: () => serialNumbers.generateSerialNo(record.flat_no) },
    { label: LANG.TRANSFER_UNIT, shown: may.update, run: () => screen.transferUnit(record) },
    { label: LANG.DELETE, shown: may.delete, run: () => screen.deleteUser(record) },
  ].filter(({ shown }) => shown)
}
