import { mountApp } from '@/common/screen/mountApp'
import EmptyState from '@/common/ui/EmptyState.vue'

mountApp(EmptyState)
