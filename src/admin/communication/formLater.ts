import { defineAsyncComponent, h, type Component } from 'vue'
import EmptyState from '@/common/ui/EmptyState.vue'
import LoadFailed from '@/common/ui/lists/LoadFailed.vue'

/** A form whose code is fetched when it is first opened, with the editor of formatted text that it may hold. */
export const formLater = (loader: () => Promise<Component>) =>
  defineAsyncComponent({
    loader,
    loadingComponent: () => h(EmptyState, { loading: true }),
    errorComponent: () => h(LoadFailed, { brief: true, onRetry: () => location.reload() }),
  })
