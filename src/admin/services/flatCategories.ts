import { DataService } from '@/common/http/DataService'
import { appCache } from '@/common/society/appCache'

export interface FlatCategory {
  id: number
  name: string
}

const KEPT = 'flatCategories'

async function load(): Promise<FlatCategory[] | undefined> {
  const reply = await DataService.getRequest<unknown>('flatCategoryBySociety')
  return Array.isArray(reply) ? reply : undefined
}

export const flatCategories = {
  /** The kept list. With `reload` the service's present one, which does not replace it. */
  getFlatCategory: (reload = false) => (reload ? load() : appCache.once(KEPT, load)),

  /** Adds a new category to the kept list. Where none is kept yet, the first load brings it. */
  set(category: FlatCategory): void {
    const kept = appCache.get(KEPT)
    if (Array.isArray(kept)) kept.push(category)
  },
}
