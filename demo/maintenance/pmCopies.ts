// PMs that are copied, made or changed many at a time.
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { withNode } from './handlers'
import { addInstruction } from './instructions'

function withIds(graph: Graph, label: string, ids: unknown[]): GraphNode[] {
  const wanted = new Set(ids.map(Number))
  return graph.findAll(label).filter(({ _ID }) => wanted.has(_ID))
}

/** With the instructions of a PM or a checklist. */
function addPmFrom(graph: Graph, source: GraphNode, values: AnyRecord): GraphNode {
  const { ass, loc, cat, updated_at, created_at, ...own } = structuredClone(values)
  const pm = graph.add('PM', source.site_uuid, own)
  for (const step of graph.findAll('INSTRUCTION', { ref_uuid: source.uuid }))
    addInstruction(graph, pm, { ...step, ref_type: 'PM' })
  return pm
}

const setUp: Handler = ({ body }, { graph }) => {
  const ids = (label: string) => withIds(graph, label, body.assigned ?? []).map(({ _ID }) => _ID)
  const AssignedTeam = ids('TEAM')
  const chosen = {
    AssignedTeam,
    Assigned: body.assigned?.filter((id: number) => !AssignedTeam.includes(id)),
    category_uuid: withIds(graph, 'PPM_CATEGORY', [body.category_id])[0]?.uuid,
  }
  const assets = withIds(graph, 'ASSET', body.asset_ids)
  const isPm = body.copy_type === 'pm'
  for (const { type_id, schedule } of body.map) {
    const [source] = withIds(graph, isPm ? 'PM' : 'CHECKLIST', [type_id])
    if (!source) return refusal('A template does not exist any more.')
    for (const asset of assets) {
      const pm = addPmFrom(graph, source, { ...source, ...(!isPm && chosen), asset_uuid: asset.uuid })
      if (schedule?.cron) graph.add('SCHEDULE', pm.site_uuid, { ...schedule, pm_uuid: pm.uuid, active: true })
    }
  }
  return success(undefined, `${assets.length * body.map.length} PMs created.`)
}

const UPDATES: Record<string, (text: string, value: string) => string> = {
  append: (text, value) => text + value,
  prepend: (text, value) => value + text,
  replace: (_, value) => value,
  remove: () => '',
}

const updateAll: Handler = ({ body }, { graph }) => {
  const fields = Object.values<AnyRecord>(body.fields_update_config).filter(({ is_selected }) => is_selected)
  if (fields.some(({ col_name, update_type }) => col_name === 'Name' && update_type === 'remove'))
    return refusal('A PM needs a name.')
  for (const pm of withIds(graph, 'PM', body.item_ids)) {
    for (const { col_name, update_type, value } of fields)
      graph.update(pm, { [col_name]: UPDATES[update_type]!(pm[col_name] ?? '', value) })
  }
  return success(undefined, 'PMs updated.')
}

export const pmCopyRoutes: Routes = {
  'POST ppm/v3/pm/clone': withNode('PM', (pm, { body }, { graph }) => success(addPmFrom(graph, pm, body), 'PM copied.')),
  'POST ppm/v3/setup/pm': setUp,
  'PUT ppm/v3/pm/bulkupdate': updateAll,
  'DELETE ppm/v3/pm/bulkdelete': ({ body }, { graph }) => {
    for (const pm of withIds(graph, 'PM', body.item_ids)) graph.remove(pm)
    return success(undefined, 'PMs deleted.')
  },
}
