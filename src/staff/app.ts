import { mountApp } from '@/common/ui/mountApp'
import Shell from './shell/Shell.vue'

mountApp(Shell)
