// The viewer shows one document to whoever opens its link.
import { setPageRules } from '@/common/http/request'
import { chosenLanguage, setLanguage } from '@/common/language/setLanguage'

setPageRules({ forGuests: true })
// Loading a language also stores it, and a guest's browser is to keep nothing.
const texts = chosenLanguage() === 'en' ? Promise.resolve() : setLanguage()
void texts.then(() => import('./app'))
