import { mountApp } from '@/common/ui/mountApp'
import ReportViewer from './ReportViewer.vue'

mountApp(ReportViewer)
