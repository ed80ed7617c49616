import { managesSettings } from '@/admin/menu'
import { Screen } from '@/admin/shell/Screen'

/** A screen of who may do what. Only those who manage the settings change it. */
export class RightsScreen extends Screen {
  get mayChange(): boolean {
    return managesSettings(this)
  }
}
