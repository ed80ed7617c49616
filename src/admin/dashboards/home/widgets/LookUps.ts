/*
 * Loads lists that other widgets share, so that simultaneous and later callers wait for one
 * request instead of sending their own. The list methods pass `loadOnce` a name and a loader, and
 * it keeps their promises in `lookUpLoads`. The loader fills the matching field before its promise
 * resolves, so callers await the method and then read the field. `start` fetches the common lists,
 * while asset choices and form fields wait for a call of their own. The active visit bypasses the
 * cache and is requested at each call.
 */
import { markRaw } from 'vue'
import { getOwnSiteId } from '@/admin/services/AuthService'
import { ImportService } from '@/admin/services/ImportService'
import { VantixService } from '@/admin/services/VantixService'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getRowsOrThrow } from '@/common/http/reply'
import { Widgets } from './Widgets'

export interface NamedRecord {
  _ID: number
  uuid: string
  Name: string
}

export interface SiteForm {
  fields?: { id: number; name: string; type: string }[]
}

/** Lists that several widgets use and await. Each list is loaded once per visit to the home screen. */
export class LookUps extends Widgets {
  ppmCategories: NamedRecord[] = []
  /**
   * Undefined until loaded, as opposed to an empty list, which means that the load brought no
   * rows.
   */
  expWarehouses?: NamedRecord[]
  allItemCategories?: NamedRecord[]
  assetChoices: NamedRecord[] = []
  /** By the type of form. */
  allForms: Record<string, SiteForm | undefined> = {}
  activeVisit?: unknown
  /**
   * `markRaw` keeps Vue from making this map reactive, as it is bookkeeping and not something to
   * render.
   */
  private readonly lookUpLoads = markRaw(new Map<string, Promise<void>>())

  override start(): void {
    this.loadInBackground(
      this.getPPMCategories(),
      this.getAllWarehouses(),
      this.getAllItemCategories(),
      this.getActiveVisit(),
    )
  }

  getPPMCategories(): Promise<void> {
    return loadOnce(this.lookUpLoads, 'ppmCategories', async (name) => {
      const reply = await this.getReplyOrThrow(name, VantixService.getPPMCategories())
      this.ppmCategories = getRowsOrThrow(reply?.data ?? [])
    })
  }

  getAllWarehouses(): Promise<void> {
    return loadOnce(this.lookUpLoads, 'expWarehouses', async (name) => {
      const reply = await this.getReplyOrThrow(name, VantixService.getAllWarehouses())
      this.expWarehouses = getRowsOrThrow(reply?.data ?? [])
    })
  }

  getAllItemCategories(): Promise<void> {
    return loadOnce(this.lookUpLoads, 'allItemCategories', async (name) => {
      const reply = await this.getReplyOrThrow(name, VantixService.getAllItemCategories())
      this.allItemCategories = getRowsOrThrow(reply?.data ?? [])
    })
  }

  loadAssetChoices(): Promise<void> {
    return loadOnce(this.lookUpLoads, 'assetChoices', async (name) => {
      this.assetChoices = (await this.host.getListOrThrow(name, VantixService.getAllAssetDisplay())) ?? []
    })
  }

  loadFormFields(type: string): Promise<void> {
    return loadOnce(this.lookUpLoads, `form ${type}`, async (name) => {
      const reply = await this.getReplyOrThrow<SiteForm[]>(name, ImportService.getForms(getOwnSiteId(), type))
      this.allForms[type] = reply?.data?.[0]
      // A type without a form is forgotten, so the next call asks again. This runs after the
      // `await`, when `loadOnce` has already stored the entry.
      if (!this.allForms[type]) this.lookUpLoads.delete(name)
    })
  }

  async getActiveVisit(): Promise<void> {
    const reply = await this.getReplyOrThrow(
      'activeVisit',
      DataService.getVMSRequest(encodedPath`v2/society/${getOwnSiteId()}/getactivevisit`),
    )
    if (reply) this.activeVisit = reply.data
  }
}

function loadOnce(
  cachedLoads: Map<string, Promise<void>>,
  name: string,
  load: (name: string) => Promise<void>,
): Promise<void> {
  if (!cachedLoads.has(name)) {
    const pendingLoad = load(name)
    cachedLoads.set(name, pendingLoad)
    // A failed load leaves the map, so a later call can retry. Callers still get the rejection,
    // because they hold `pendingLoad` itself and not the promise that `catch` returns.
    pendingLoad.catch(() => cachedLoads.delete(name))
  }
  return cachedLoads.get(name)!
}
