// The whole text table is heavy, so only markup that names it loads this.
import { translate } from '../language/setLanguage'
import english from '../language/tables/en.json'
import own from '../language/tables/own/en.json'

/** The table under the name by which markup knows it. */
export function allTexts() {
  const texts = Object.entries({ ...english, ...own }).map(([key, text]) => [key, translate(text, key)])
  return { LANG: Object.fromEntries(texts) }
}
