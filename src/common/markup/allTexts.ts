// The complete text table is large, so this module is loaded only for stored HTML that uses `LANG`.
import { translate } from '../language/setLanguage'
import productTexts from '../language/tables/en.json'
import ownTexts from '../language/tables/own/en.json'

/** Returns all texts of the app in a field `LANG`, because stored HTML contains expressions such as `LANG.NAME`. */
export function createLangVariable() {
  const texts = Object.entries({ ...productTexts, ...ownTexts }).map(([key, text]) => [key, translate(text, key)])
  return { LANG: Object.fromEntries(texts) }
}
