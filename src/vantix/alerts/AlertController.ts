import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { ask } from '@/common/ui/dialogs/ask'

export interface Alert {
  name: string
  alertToEmail: string
  alertToPhone: string
}

const askAlert = (heading: string, alert?: Alert) =>
  ask({
    heading,
    fields: {
      name: { type: 'text', label: LANG.NAME, value: alert?.name, needed: true },
      alertToEmail: { type: 'email', label: LANG.EMAIL, value: alert?.alertToEmail },
      alertToPhone: { type: 'phone', label: LANG.PHONE, value: alert?.alertToPhone },
    },
    ok: LANG.SAVE,
  })

/** Alerts of a schedule, newest first. No service takes them, so they last as long as the screen. */
export class AlertController extends Controller {
  alerts: Alert[] = []

  async addAlert(): Promise<void> {
    const alert = await askAlert(LANG.ALERT)
    if (alert) this.alerts.unshift(alert)
  }

  async editAlert(alert: Alert): Promise<void> {
    Object.assign(alert, await askAlert(alert.name, alert))
  }
}
