import '@/common/ui/style/app.css'
import { setLanguage } from '@/common/language/setLanguage'

// The app's modules name texts as they load, so they wait for the table.
void setLanguage().then(() => import('./app'))
