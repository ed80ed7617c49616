import { defineComponent, h, type Component } from 'vue'
import { useRoute } from 'vue-router'
import { LANG } from '../language/texts'
import EmptyState from './EmptyState.vue'
import { createLazyView } from './lazyView'

export type LazyView = () => Promise<Component>

export interface UnlistedEntry {
  view: LazyView
}

/**
 * Creates the view for a route "unlisted/:name", which shows the screen of that name. `onOpen` is called before that
 * screen is rendered.
 */
export function createUnlistedScreen<Entry extends UnlistedEntry>(
  screens: Record<string, Entry>,
  onOpen?: (entry: Entry) => void,
) {
  return defineComponent({
    inheritAttrs: false,
    setup() {
      const entry = new Map(Object.entries(screens)).get(String(useRoute().params.name))
      if (!entry) return () => h(EmptyState, { text: LANG.NO_SUCH_SCREEN })
      onOpen?.(entry)
      const view = createLazyView(entry.view)
      return () => h(view)
    },
  })
}
