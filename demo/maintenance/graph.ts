import type { Loose } from '../core/route'
import { stamp } from '../core/sample'

export interface GraphNode extends Loose {
  _ID: number
  _LABELS: string[]
  uuid: string
  site_uuid: string
}

/** The kinds that get a "Sequence No", with its letters. */
const INITIALS: Record<string, string> = { WORKORDER: 'WO', ASSET: 'AST', PM: 'PM' }

/** Looks like any uuid, and is the same at each start, so that a printed label keeps working. */
const uuidOf = (id: number) =>
  `${(Math.imul(id, 0x9e3779b1) >>> 0).toString(16).padStart(8, '0')}-5c1e-4d27-9a60-${String(id).padStart(12, '0')}`

/**
 * The maintenance service's store. A record that belongs to one other names it in a key, as an asset does its
 * `location`; links are for the many-to-many rest, such as a team's members.
 */
export class Graph {
  private lastId = 0
  private readonly nodes = new Map<string, GraphNode>()
  private readonly kinds = new Map<string, Set<GraphNode>>()
  private readonly numbers = new Map<string, number>()
  private readonly links = new Map<GraphNode, Set<GraphNode>>()

  add(label: string, site_uuid: string, properties: Loose): GraphNode {
    const _ID = ++this.lastId
    const created_at = properties.created_at ?? stamp()
    const node = { ...properties, _ID, _LABELS: [label], uuid: uuidOf(_ID), site_uuid, created_at } as GraphNode
    node.updated_at ??= created_at
    if (INITIALS[label]) node['Sequence No'] = `${INITIALS[label]}-${this.nextNumber(label + site_uuid)}`
    this.nodes.set(node.uuid, node)
    this.kinds.set(label, (this.kinds.get(label) ?? new Set<GraphNode>()).add(node))
    return node
  }

  /** Undefined too for a node of another kind, and for one that is marked as deleted. */
  get(label: string, uuid: string | undefined): GraphNode | undefined {
    const node = this.nodes.get(uuid ?? '')
    return node?._LABELS.includes(label) && !node.flag_deleted ? node : undefined
  }

  /** Of a kind, oldest first, those that have these values: `all('ASSET', { site_uuid })`. */
  all(label: string, values: Loose = {}): GraphNode[] {
    const wanted = Object.entries(values)
    const fits = (node: GraphNode) => !node.flag_deleted && wanted.every(([key, value]) => node[key] === value)
    return [...(this.kinds.get(label) ?? [])].filter(fits)
  }

  /** For samples and tests: the newest node of this name. */
  named(label: string, Name: string): GraphNode {
    const node = this.all(label, { Name }).at(-1)
    if (!node) throw new Error(`The demo site has no ${label} named "${Name}".`)
    return node
  }

  /** Merges a change into a node. Null removes a key; identity and times stay the store's own. */
  update(node: GraphNode, change: Loose): GraphNode {
    const { _ID, _LABELS, uuid, site_uuid, created_at, ...values } = change
    for (const [key, value] of Object.entries(values)) {
      if (value === null) delete node[key]
      else node[key] = value
    }
    return Object.assign(node, { updated_at: stamp() })
  }

  remove(node: GraphNode): void {
    this.nodes.delete(node.uuid)
    for (const label of node._LABELS) this.kinds.get(label)?.delete(node)
    for (const other of this.linksOf(node)) this.unlink(node, other)
  }

  link(one: GraphNode, other: GraphNode): void {
    this.linksOf(one).add(other)
    this.linksOf(other).add(one)
  }

  unlink(one: GraphNode, other: GraphNode): void {
    this.linksOf(one).delete(other)
    this.linksOf(other).delete(one)
  }

  linked(node: GraphNode | undefined, label: string): GraphNode[] {
    return node ? [...this.linksOf(node)].filter(({ uuid }) => this.get(label, uuid)) : []
  }

  private linksOf(node: GraphNode): Set<GraphNode> {
    return this.links.get(node) ?? this.links.set(node, new Set()).get(node)!
  }

  private nextNumber(sequence: string): number {
    const number = (this.numbers.get(sequence) ?? 1000) + 1
    this.numbers.set(sequence, number)
    return number
  }
}
