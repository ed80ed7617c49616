import { markRaw } from 'vue'
import { getOwnSiteId } from '@/admin/services/AuthService'
import { ImportService } from '@/admin/services/ImportService'
import { VantixService } from '@/admin/services/VantixService'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getRowsOrThrow } from '@/common/http/reply'
import { Widgets } from './Widgets'

export interface Named {
  _ID: number
  uuid: string
  Name: string
}

export interface SiteForm {
  fields?: { id: number; name: string; type: string }[]
}

/** Lists that several widgets choose from. A widget awaits the one that it needs: it is asked for once a visit. */
export class LookUps extends Widgets {
  ppmCategories: Named[] = []
  expWarehouses?: Named[]
  allItemCategories?: Named[]
  assetChoices: Named[] = []
  /** By the type of form. */
  allForms: Record<string, SiteForm | undefined> = {}
  activeVisit?: unknown
  private readonly lookUpLoads = markRaw(new Map<string, Promise<void>>())

  override start(): void {
    this.unasked(this.getPPMCategories(), this.getAllWarehouses(), this.getAllItemCategories(), this.getActiveVisit())
  }

  getPPMCategories(): Promise<void> {
    return once(this.lookUpLoads, 'ppmCategories', async (name) => {
      const reply = await this.fetch(name, VantixService.getPPMCategories())
      this.ppmCategories = getRowsOrThrow(reply?.data ?? [])
    })
  }

  getAllWarehouses(): Promise<void> {
    return once(this.lookUpLoads, 'expWarehouses', async (name) => {
      const reply = await this.fetch(name, VantixService.getAllWarehouses())
      this.expWarehouses = getRowsOrThrow(reply?.data ?? [])
    })
  }

  getAllItemCategories(): Promise<void> {
    return once(this.lookUpLoads, 'allItemCategories', async (name) => {
      const reply = await this.fetch(name, VantixService.getAllItemCategories())
      this.allItemCategories = getRowsOrThrow(reply?.data ?? [])
    })
  }

  loadAssetChoices(): Promise<void> {
    return once(this.lookUpLoads, 'assetChoices', async (name) => {
      this.assetChoices = (await this.host.fetchRows(name, VantixService.getAllAssetDisplay())) ?? []
    })
  }

  loadFormFields(type: string): Promise<void> {
    return once(this.lookUpLoads, `form ${type}`, async (name) => {
      const reply = await this.fetch<SiteForm[]>(name, ImportService.getForms(getOwnSiteId(), type))
      this.allForms[type] = reply?.data?.[0]
      if (!this.allForms[type]) this.lookUpLoads.delete(name)
    })
  }

  async getActiveVisit(): Promise<void> {
    const reply = await this.fetch(
      'activeVisit',
      DataService.getVMSRequest(encodedPath`v2/society/${getOwnSiteId()}/getactivevisit`),
    )
    if (reply) this.activeVisit = reply.data
  }
}

/** All who ask share one load. One that fails is not kept. */
function once(loads: Map<string, Promise<void>>, name: string, load: (name: string) => Promise<void>): Promise<void> {
  if (!loads.has(name)) {
    const work = load(name)
    loads.set(name, work)
    work.catch(() => loads.delete(name))
  }
  return loads.get(name)!
}
