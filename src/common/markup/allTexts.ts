// The complete text table is large, so this module is loaded only for markup that uses `LANG`.
import { translate } from '../language/setLanguage'
import productTexts from '../language/tables/en.json'
import ownTexts from '../language/tables/own/en.json'

/** The text table, under the name that the expressions in markup use for it. */
export function getAllTexts() {
  const texts = Object.entries({ ...productTexts, ...ownTexts }).map(([key, text]) => [key, translate(text, key)])
  return { LANG: Object.fromEntries(texts) }
}
