import type { StoredTemplate } from '@/common/templates/template'
import { Pages } from '@/common/ui/lists/Pages'
import { TemplateService } from '@/admin/services/TemplateService'

/** The service decides the page size and returns it as `perPage`, but `Pages` expects `per_page`. */
export const createTemplatePages = () =>
  new Pages<StoredTemplate>(async (_, page_no) => {
    const reply = await TemplateService.notifyTemplates({ page_no })
    return { ...reply, metadata: { ...reply.metadata, per_page: reply.metadata?.perPage } }
  })
