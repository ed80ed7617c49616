import { LANG } from '@/common/language/texts'
import type { AdminUserController } from '../AdminUserController'

/** What the list offers besides adding a unit, as far as the person may do it. */
export function listMenu(screen: AdminUserController) {
  const { may, list, page, passwords, serialNumbers } = screen
  const { navigation } = screen.shell
  const staff = (view: string) => () => navigation.changeModWithView('staff', view)
  return [
    { label: LANG.IMPORT_UNIT, shown: may.create, run: () => page.show('import') },
    { label: LANG.EXPORT_UNIT_DATA, shown: may.read, run: list.exportUserDetails },
    { label: LANG.DEACTIVATED_USERS, shown: may.update, run: list.openDeactiveUsers },
    { label: LANG.CHANGE_PASSWORD, shown: may.update, run: passwords.changePassword },
    { label: LANG.GENERATE_SERIAL_NO, shown: may.update, run: serialNumbers.chooseAndGenerate },
    { label: LANG.SEARCH_STAFF, shown: may.read, run: staff('read') },
    { label: LANG.ADD_STAFF, shown: screen.hasPermission('SFD', 'C'), run: staff('create') },
  ].filter(({ shown }) => shown)
}
