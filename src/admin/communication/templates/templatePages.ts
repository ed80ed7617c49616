import type { StoredTemplate } from '@/common/templates/template'
import { Pages } from '@/common/ui/lists/Pages'
import { TemplateService } from '@/admin/services/TemplateService'

/** The society's templates. The service sets the size of a page, and tells it under a name of its own. */
export const templatePages = () =>
  new Pages<StoredTemplate>(async (_, page_no) => {
    const reply = await TemplateService.notifyTemplates({ page_no })
    return { ...reply, metadata: { ...reply.metadata, per_page: reply.metadata?.perPage } }
  })
