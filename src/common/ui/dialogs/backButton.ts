import { goBack } from './backStack'
import { exitApp, onDeviceEvent } from '@/common/phone/device'

const EXIT_WINDOW = 2000

/** The phone's Back closes what is open. With nothing open, two presses within two seconds close the app. Once a page. */
export function followBackButton(): () => void {
  let lastTimeBackPress = -Infinity
  return onDeviceEvent('backbutton', () => {
    if (goBack()) lastTimeBackPress = -Infinity
    else if (Date.now() - lastTimeBackPress < EXIT_WINDOW) exitApp()
    else lastTimeBackPress = Date.now()
  })
}
