import { translate } from './setLanguage'
import english from './tables/en.json'
import own from './tables/own/en.json'

/**
 * Every text by its key, in the chosen language, or in English where that lacks it.
 * A build replaces each use by its text (scripts/plugins/texts.ts), so no page carries this module.
 */
export const LANG = new Proxy({ ...english, ...own } as Readonly<typeof english & typeof own>, {
  get: (texts, key) => translate(Reflect.get(texts, key), String(key)),
})
