import { parseJsonList } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import type { Id, Module, ModuleComponent } from './dashboard'

interface Sent {
  modules?: Record<string, Module>
  component_society?: Record<string, { id: Id; name: string }[]>
}

const componentsOf = (module: Module) => parseJsonList(module.module_components)

/** The components that dashboards are made of, by module. */
export class Catalogue extends Controller {
  readonly reply = this.addController(
    new LoadedRecord(
      () => DataService.getRequest<ApiReply<Sent>>('my/dashboardmodules'),
      ({ data }) => data,
      {},
    ),
  )

  get modules(): Module[] {
    return Object.values(this.reply.value?.modules ?? {})
  }

  /** The modules that have something to offer, by their id. */
  get moduleComponentObj(): Record<string, Module> {
    const modules = Object.entries(this.reply.value?.modules ?? {})
    return Object.fromEntries(modules.filter(([, module]) => componentsOf(module).length))
  }

  /** By a component's id, the societies for which it may be added. */
  get componentSites(): NonNullable<Sent['component_society']> {
    return this.reply.value?.component_society ?? {}
  }

  async getAllModuleAndComponent(): Promise<void> {
    await this.reply.load()
  }

  find(id: Id | undefined): ModuleComponent | undefined {
    return this.modules.flatMap(componentsOf).find((one) => isSameId(one.id, id))
  }
}
