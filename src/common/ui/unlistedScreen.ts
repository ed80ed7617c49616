import { defineComponent, h, type Component } from 'vue'
import { useRoute } from 'vue-router'
import { LANG } from '../language/texts'
import EmptyState from './EmptyState.vue'
import { loadViewLater } from './later'

export type LazyView = () => Promise<Component>

export interface Unlisted {
  view: LazyView
}

/** The view of a route "unlisted/:name": it shows the table's screen of that name. `opened` runs as it is set up. */
export function unlistedScreen<Entry extends Unlisted>(table: Record<string, Entry>, opened?: (entry: Entry) => void) {
  return defineComponent({
    inheritAttrs: false,
    setup() {
      const entry = new Map(Object.entries(table)).get(String(useRoute().params.name))
      if (!entry) return () => h(EmptyState, { text: LANG.NO_SUCH_SCREEN })
      opened?.(entry)
      const view = loadViewLater(entry.view)
      return () => h(view)
    },
  })
}
