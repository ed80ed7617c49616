import type { VNode } from 'vue'

/** A row of a viewer's table of tabs. Its panel is built when the tab is chosen, and dropped with it. */
export interface ViewerTab<Viewer> {
  key: string
  label: string
  /** The panel is only hidden, for one in which work goes on, such as an upload. */
  kept?: boolean
  panel: (viewer: Viewer) => VNode
}
