import { encodedPath } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Frames a screen of the administration app, by its "#/…" address. Answers when the dialog is closed. */
const openAdminPage = (heading: string, route: string) =>
  openDialog(
    () => import('./AdminPageDialog.vue'),
    { heading, address: settings.DWL_UI_URL + route },
    { size: 'lg', ignoresOutsideClick: true },
  )

export const openSupportDesk = () =>
  openAdminPage(LANG.ADD_TICKETS, '#/contact-support?id=Asset%20Master&hideModule=0&hideHeader=true')

/** The spreadsheet import, with the form of this name chosen: "Amc Import". */
export const openImport = (heading: string, form: string) =>
  openAdminPage(heading, encodedPath`#/import?id=${form}&hideModule=0&hideHeader=true`)
