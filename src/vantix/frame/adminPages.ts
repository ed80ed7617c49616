import { encodedPath } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Shows a screen of the administration app, with an address such as "#/import", until the dialog is closed. */
const openAdminPage = (heading: string, route: string) =>
  openDialog(
    () => import('./AdminPageDialog.vue'),
    { heading, address: settings.DWL_UI_URL + route },
    { size: 'lg', ignoresOutsideClick: true },
  )

export const openSupportDesk = () =>
  openAdminPage(LANG.ADD_TICKETS, '#/contact-support?id=Asset%20Master&hideModule=0&hideHeader=true')

/** Opens the spreadsheet import. `form` is the name of the import form that is selected there, such as "Amc Import". */
export const openImport = (heading: string, form: string) =>
  openAdminPage(heading, encodedPath`#/import?id=${form}&hideModule=0&hideHeader=true`)
