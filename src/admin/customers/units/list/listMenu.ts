import { LANG } from '@/common/language/texts'
import type { AdminUserController } from '../AdminUserController'

export function createListMenu(screen: AdminUserController) {
  const { rights, listController, page, passwordController, serialNumbersController } = screen
  const { navigation } = screen.shell
  const createStaffViewOpener = (view: string) => () => navigation.changeModWithView('staff', view)
  return [
    { label: LANG.IMPORT_UNIT, isVisible: rights.create, run: () => page.show('import') },
    { label: LANG.EXPORT_UNIT_DATA, isVisible: rights.read, run: listController.exportUserDetails },
    { label: LANG.DEACTIVATED_USERS, isVisible: rights.update, run: listController.openDeactiveUsers },
    { label: LANG.CHANGE_PASSWORD, isVisible: rights.update, run: passwordController.changePassword },
    { label: LANG.GENERATE_SERIAL_NO, isVisible: rights.update, run: serialNumbersController.openSerialNumberDialog },
    { label: LANG.SEARCH_STAFF, isVisible: rights.read, run: createStaffViewOpener('read') },
    { label: LANG.ADD_STAFF, isVisible: screen.hasPermission('SFD', 'C'), run: createStaffViewOpener('create') },
  ].filter(({ isVisible }) => isVisible)
}
