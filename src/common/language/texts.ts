import { translate } from './setLanguage'
import productTexts from './tables/en.json'
import ownTexts from './tables/own/en.json'

/**
 * All texts by their key, in the chosen language, or in English if the translation is missing.
 * The build replaces each use by its text (scripts/plugins/inlineTexts.ts), so this module is not part of the built
 * pages.
 */
export const LANG = new Proxy({ ...productTexts, ...ownTexts } as Readonly<typeof productTexts & typeof ownTexts>, {
  get: (texts, key) => translate(Reflect.get(texts, key), String(key)),
})
