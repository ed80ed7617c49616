// Starts the viewer. It shows one document to anybody who has the link, without signing in.
import { setPageRequestSettings } from '@/common/http/request'
import { getChosenLanguage, setLanguage } from '@/common/language/setLanguage'

setPageRequestSettings({ isForGuests: true })
// `setLanguage` also stores the language. English is not loaded, so that a guest's browser stores nothing.
const texts = getChosenLanguage() === 'en' ? Promise.resolve() : setLanguage()
void texts.then(() => import('./app'))
