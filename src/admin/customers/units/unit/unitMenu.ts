import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import type { AdminUserController } from '../AdminUserController'
import type { Unit } from '../unitRecord'

export function createUnitMenu(screen: AdminUserController, record: Unit) {
  const { rights, unitController, passwordController, serialNumbersController } = screen
  const [isVacant, isActivated] = [isFlagSet(record.is_vacant), isFlagSet(record.activated)]
  return [
    { label: LANG.LAST_BILL, isVisible: true, run: () => unitController.openLastBill(record.id) },
    { label: LANG.LAST_PAYMENT, isVisible: true, run: () => unitController.openLastPayment(record.id) },
    {
      label: LANG.ADD_PAYMENT,
      isVisible: screen.hasPermission('PMT', 'C'),
      run: () => screen.openNewRecordForm(record, 'payment'),
    },
    {
      label: LANG.ADD_READING,
      isVisible: screen.hasPermission('MTRRDG', 'C'),
      run: () => screen.openNewRecordForm(record, 'reading'),
    },
    { label: LANG.UNIT_HISTORY, isVisible: true, run: () => unitController.showUnitHistory(record) },
    {
      label: isVacant ? LANG.MARK_OCCUPIED : LANG.MARK_VACANT,
      isVisible: rights.update,
      run: () => unitController.markVacant(record, isVacant ? 0 : 1),
    },
    {
      label: isActivated ? LANG.DISABLE_LOGIN : LANG.ENABLE_LOGIN,
      isVisible: rights.update,
      run: () => unitController.openLoginDisableConfirm(record, isActivated ? 0 : 1),
    },
    { label: LANG.CHANGE_PASSWORD, isVisible: rights.update, run: () => passwordController.changePassword(record) },
    {
      label: LANG.GENERATE_SERIAL_NO,
      isVisible: rights.update,
      run: () => serialNumbersController.generateSerialNo(record.flat_no),
    },
    { label: LANG.TRANSFER_UNIT, isVisible: rights.update, run: () => screen.transferUnit(record) },
    { label: LANG.DELETE, isVisible: rights.delete, run: () => screen.deleteUser(record) },
  ].filter(({ isVisible }) => isVisible)
}
