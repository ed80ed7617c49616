import { cycleHandlers } from '../books/cycles'
import { success, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

/** The ids of unit categories by cluster id. Clusters B, C and D have none yet. */
const categoryIdsByCluster = perSite((): Record<string, number[]> => ({ 111: [1, 2, 3], 115: [3, 4] }))

export const cycleRoutes: Routes = {
  'POST main/addBillingCycle': cycleHandlers.add,
  'POST main/updateBillingCycle': cycleHandlers.update,
  'GET main/switchStatus/billing_cycle/:id': cycleHandlers.toggle,

  'GET main/flatCategoryByCluster/:id': ({ params }, site) =>
    success(site.society.unitCategories.filter(({ id }) => categoryIdsByCluster(site)[params.id!]?.includes(id))),
  'POST main/associateClusterFlatCategory': ({ body }, site) => {
    categoryIdsByCluster(site)[body['cluster-id']] = body['fc-ids']
    return success(undefined, 'The categories of the cluster have been saved.')
  },
}
