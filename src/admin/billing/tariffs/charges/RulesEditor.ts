import { addStoredChoice } from '@/admin/blocks/labels'
import type { AreaRule, ChargeRules } from '@/admin/books/charge'
import { getClusterCategories, flatCategories } from '@/admin/services/flatCategories'
import { parseJsonList } from '@/common/format/decoded'
import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { getNames } from '@/common/society/globalCons'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { getSlabs, overlapChecks, slabChecks, slabRows, type SlabRow } from './slabs'

export type Area = 'cluster' | 'tower'
export type Scope = 'ALL' | Area

/** For all units: one rate, slabs, or groups of slabs. */
export type Pricing = 'flat' | 'slab' | 'adv_slabs'

export interface AreaRow {
  id: string
  byCategory: boolean
  rule: AreaRule & Required<Pick<AreaRule, 'fc'>>
}

interface SlabGroup {
  f?: number
  t?: number
  slab: SlabRow[]
}

const isGiven = (value: unknown) => (value ?? '') !== ''

const isMap = (value: unknown): value is object => Boolean(value) && typeof value === 'object'

const areaRows = (rules: unknown): AreaRow[] =>
  Object.entries<AreaRule | null>(isMap(rules) ? { ...rules } : {}).map(([id, rule]) => ({
    id,
    byCategory: Boolean(rule?.fc),
    rule: { ...rule, fc: { ...rule?.fc } },
  }))

function areaRule({ byCategory, rule }: AreaRow): AreaRule {
  const rates = Object.entries(rule.fc).filter(([, rate]) => isGiven(rate))
  return { ...rule, fc: byCategory ? Object.fromEntries(rates) : undefined }
}

/** `laidOver` for rules. Two people may change the rates of two areas; all else only makes sense as a whole. */
export function rulesOver(now: ChargeRules, before: ChargeRules, after: ChargeRules): ChargeRules {
  const areByArea = (area: Area) => [now, before, after].every((rules) => isMap(rules[area]))
  const isChanged = JSON.stringify(before) !== JSON.stringify(after)
  return isChanged && !areByArea('cluster') && !areByArea('tower') ? after : mergeChanges(now, before, after)
}

/**
 * Where and how a charge's rate applies. Every shape keeps what was typed for it while another is tried; only the
 * one on view is saved.
 */
export class RulesEditor extends Controller {
  scope: Scope
  pricing: Pricing
  readonly slabs: SlabRow[]
  readonly adv_slabs: SlabGroup[]
  slabConf: Pick<ChargeRules, 'slab_type' | 'adv_slab_attr'>
  readonly areas: Record<Area, AreaRow[]>
  readonly otherCharges: { name: string; value?: Amount }[]
  /** Slabs that overlap already may have their reason, so their rates can still be changed. */
  private readonly storedBounds: string

  constructor(private readonly loaded: ChargeRules = {}) {
    super()
    const { cluster, tower, slab, adv_slabs, slab_type, adv_slab_attr, oc } = loaded
    this.areas = { cluster: areaRows(cluster), tower: areaRows(tower) }
    this.scope = cluster !== 'ALL' && this.areas.tower.length ? 'tower' : isMap(cluster) ? 'cluster' : 'ALL'
    this.slabs = slabRows(slab)
    this.adv_slabs = parseJsonList(adv_slabs).map((group) => ({ ...group, slab: slabRows(group.slab) }))
    this.pricing = this.slabs.length ? 'slab' : this.adv_slabs.length ? 'adv_slabs' : 'flat'
    this.slabConf = { slab_type, adv_slab_attr }
    this.otherCharges = Object.entries(oc ?? {}).map(([name, value]) => ({ name, value }))
    this.storedBounds = this.bounds
  }

  /** Slabs are for all units only. */
  get shape(): Pricing | Area {
    return this.scope === 'ALL' ? this.pricing : this.scope
  }

  /** Each unit has a price by these rules, so the charge needs none of its own. */
  get hasPrices(): boolean {
    if (this.scope === 'ALL') return this.pricing !== 'flat'
    const rows = this.areas[this.scope]
    const hasPrice = ({ id, byCategory, rule }: AreaRow) => {
      const categories = (this.scope === 'cluster' ? getClusterCategories(id) : flatCategories).rows
      const isPriced = byCategory && categories.every((category) => isGiven(rule.fc[category.id]))
      return isGiven(rule.charge) || (isPriced && categories.length > 0)
    }
    return rows.length > 0 && rows.every(hasPrice)
  }

  get checks(): Check[] {
    const { shape, slabs, adv_slabs } = this
    if (shape !== 'slab' && shape !== 'adv_slabs') return []
    const tables = shape === 'slab' ? [slabs] : adv_slabs.map(({ slab }) => slab)
    const checksBy = (check: typeof slabChecks) =>
      tables.flatMap((rows, at) => check(rows, shape === 'slab' ? 'slab' : `group ${at}`))
    return [
      [!tables.flat().length, LANG.PLEASE_ENTER_VALID_SLAB_AND_CHARGE],
      ...checksBy(slabChecks),
      ...(this.bounds === this.storedBounds ? [] : checksBy(overlapChecks)),
    ]
  }

  get rules(): ChargeRules {
    const complete = this.otherCharges.filter(({ name, value }) => name && isGiven(value))
    const oc = this.otherCharges.length
      ? Object.fromEntries(complete.map(({ name, value }) => [name, value]))
      : undefined
    if (this.scope === 'ALL') return { ...this.loaded, cluster: 'ALL', tower: undefined, ...this.slabRules, oc }
    const rows = this.areas[this.scope]
    const areas = Object.fromEntries(rows.map((row) => [row.id, areaRule(row)]))
    return this.scope === 'tower' && rows.length ? { tower: areas, oc } : { cluster: areas, oc }
  }

  /** A shape that is still empty begins with its first row. */
  setScope(scope: Scope): void {
    this.scope = scope
    if (scope !== 'ALL' && !this.areas[scope].length) this.addMore(scope)
  }

  setPricing(pricing: Pricing): void {
    this.pricing = pricing
    if (pricing === 'slab' && !this.slabs.length) this.slabs.push({ from: 0 })
    if (pricing === 'adv_slabs' && !this.adv_slabs.length) this.pushValueAdvSlabs()
  }

  pushValueAdvSlabs(): void {
    this.adv_slabs.push({ f: 0, slab: [{ from: 0 }] })
  }

  /** The clusters or towers that no row has but this one. */
  choicesFor(area: Area, row?: AreaRow): Choice[] {
    const isFree = (id: string) => id === row?.id || this.areas[area].every((other) => other.id !== id)
    const names = Object.entries(getNames(area === 'tower' ? 'tower' : 'block'))
    return addStoredChoice(
      names.flatMap(([value, label]) => (isFree(value) ? { value, label } : [])),
      row?.id,
    )
  }

  addMore(area: Area): void {
    const [next] = this.choicesFor(area)
    if (next) this.areas[area].push({ id: String(next.value), byCategory: false, rule: { fc: {} } })
  }

  addOCInput(): void {
    const text = LANG.PLEASE_ENTER_OTHER_CHARGE_NAME_AND_CHARGE_BOTH
    const checks = this.otherCharges.flatMap(({ name, value }, at): Check[] => [
      [!name, text, `other ${at} name`],
      [!isGiven(value), text, `other ${at} value`],
    ])
    if (validateForm(checks)) this.otherCharges.push({ name: '' })
  }

  private get bounds(): string {
    const tables = [this.slabs, ...this.adv_slabs.map(({ slab }) => slab)]
    return JSON.stringify(tables.map((rows) => rows.map(({ from, to }) => [from, to])))
  }

  private get slabRules(): ChargeRules {
    const { pricing, slabs, slabConf } = this
    const groups = this.adv_slabs.map(({ f = 0, t, slab }) => ({ f, t, slab: getSlabs(slab) }))
    return {
      slab: pricing === 'slab' && slabs.length ? getSlabs(slabs) : undefined,
      adv_slabs: pricing === 'adv_slabs' && groups.length ? groups : undefined,
      slab_type: slabConf.slab_type || undefined,
      adv_slab_attr: slabConf.adv_slab_attr || undefined,
    }
  }
}
