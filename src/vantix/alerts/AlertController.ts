import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'

export interface Alert {
  name: string
  alertToEmail: string
  alertToPhone: string
}

const openAlertDialog = (heading: string, alert?: Alert) =>
  openPrompt({
    heading,
    fields: {
      name: { type: 'text', label: LANG.NAME, initialValue: alert?.name, required: true },
      alertToEmail: { type: 'email', label: LANG.EMAIL, initialValue: alert?.alertToEmail },
      alertToPhone: { type: 'phone', label: LANG.PHONE, initialValue: alert?.alertToPhone },
    },
    okLabel: LANG.SAVE,
  })

/** The alerts that the person adds, newest first. They aren't stored, so they are lost when the screen is closed. */
export class AlertController extends Controller {
  alerts: Alert[] = []

  async addAlert(): Promise<void> {
    const alert = await openAlertDialog(LANG.ALERT)
    if (alert) this.alerts.unshift(alert)
  }

  async editAlert(alert: Alert): Promise<void> {
    Object.assign(alert, await openAlertDialog(alert.name, alert))
  }
}
