import { defineAsyncComponent, h, type AsyncComponentLoader, type Component } from 'vue'
import EmptyState from './EmptyState.vue'
import CouldNotLoad from './CouldNotLoad.vue'

export const createLazyView = <View extends Component>(loader: AsyncComponentLoader<View>) =>
  defineAsyncComponent<View>({
    loader,
    loadingComponent: () => h(EmptyState, { loading: true }),
    errorComponent: () => h(CouldNotLoad),
  })
