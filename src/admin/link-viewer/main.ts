// The viewer shows one document to whoever opens its link.
import { setPageRequestSettings } from '@/common/http/request'
import { getChosenLanguage, setLanguage } from '@/common/language/setLanguage'

setPageRequestSettings({ isForGuests: true })
// Loading a language also stores it, and a guest's browser is to keep nothing.
const texts = getChosenLanguage() === 'en' ? Promise.resolve() : setLanguage()
void texts.then(() => import('./app'))
