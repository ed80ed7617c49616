import { mountApp } from '@/common/ui/mountApp'
import TemplateEditor from './TemplateEditor.vue'

mountApp(TemplateEditor)
