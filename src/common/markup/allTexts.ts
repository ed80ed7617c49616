// The complete text table is large, so this module is loaded only for markup that uses `LANG`.
import { translate } from '../language/setLanguage'
import productTexts from '../language/tables/en.json'
import ownTexts from '../language/tables/own/en.json'

/** All texts of the app, in a field `LANG`. Expressions in the HTML that the service stores use this name. */
export function createLangVariable() {
  const texts = Object.entries({ ...productTexts, ...ownTexts }).map(([key, text]) => [key, translate(text, key)])
  return { LANG: Object.fromEntries(texts) }
}
