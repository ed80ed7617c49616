// Starts the viewer. It shows one document to anybody who has the link, without signing in.
import { setPageRequestSettings } from '@/common/http/request'
import { getChosenLanguage, setLanguage } from '@/common/language/setLanguage'

setPageRequestSettings({ isForGuests: true })
// `setLanguage` also stores the language. It isn't called for English, so that a guest's browser stores nothing.
const texts = getChosenLanguage() === 'en' ? Promise.resolve() : setLanguage()
void texts.then(() => import('./app'))
