import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import type { Id, Module, ModuleComponent } from './dashboardRecord'

interface ModulesData {
  modules?: Record<string, Module>
  component_society?: Record<string, { id: Id; name: string }[]>
}

const getModuleComponents = (module: Module) => parseJsonList(module.module_components)

/** The components that dashboards are made of, by module. */
export class Catalogue extends Controller {
  readonly loadedModules = this.addController(
    new LoadedRecord(
      () => DataService.getRequest<ApiReply<ModulesData>>('my/dashboardmodules'),
      ({ data }) => data,
      {},
    ),
  )

  get modules(): Module[] {
    return Object.values(this.loadedModules.value?.modules ?? {})
  }

  /** The modules that contain components, by id. */
  get moduleComponentObj(): Record<string, Module> {
    const modules = Object.entries(this.loadedModules.value?.modules ?? {})
    return Object.fromEntries(modules.filter(([, module]) => getModuleComponents(module).length))
  }

  /** The societies for which a component may be added, by the component's id. */
  get componentSites(): NonNullable<ModulesData['component_society']> {
    return this.loadedModules.value?.component_society ?? {}
  }

  async getAllModuleAndComponent(): Promise<void> {
    await this.loadedModules.load()
  }

  findComponent(id: Id | undefined): ModuleComponent | undefined {
    return this.modules.flatMap(getModuleComponents).find((one) => isSameId(one.id, id))
  }
}
