import { mountApp } from '@/common/screen/mountApp'
import Shell from './shell/Shell.vue'

mountApp(Shell)
