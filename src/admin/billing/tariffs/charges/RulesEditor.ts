import { addChoiceIfMissing } from '@/admin/blocks/labels'
import type { AreaRule, ChargeRules } from '@/admin/books/charge'
import { createClusterCategoryLookUp, flatCategories } from '@/admin/services/flatCategories'
import { parseJsonList } from '@/common/format/parseJson'
import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getNameTable } from '@/common/society/globalCons'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Choice } from '@/common/ui/inputs/fields'
import { getSlabs, createOverlapChecks, createSlabChecks, toSlabRows, type SlabRow } from './slabs'

export type Area = 'cluster' | 'tower'
export type Scope = 'ALL' | Area

/** How rates for all units are defined: one rate, slabs (a rate for each range of consumption), or groups of slabs. */
export type Pricing = 'flat' | 'slab' | 'adv_slabs'

export interface AreaRow {
  id: string
  hasCategoryRates: boolean
  rule: AreaRule & Required<Pick<AreaRule, 'fc'>>
}

interface SlabGroup {
  f?: number
  t?: number
  slab: SlabRow[]
}

const isFilled = (value: unknown) => (value ?? '') !== ''

const isObject = (value: unknown): value is object => Boolean(value) && typeof value === 'object'

const toAreaRows = (rules: unknown): AreaRow[] =>
  Object.entries<AreaRule | null>(isObject(rules) ? { ...rules } : {}).map(([id, rule]) => ({
    id,
    hasCategoryRates: Boolean(rule?.fc),
    rule: { ...rule, fc: { ...rule?.fc } },
  }))

function toAreaRule({ hasCategoryRates, rule }: AreaRow): AreaRule {
  const rates = Object.entries(rule.fc).filter(([, rate]) => isFilled(rate))
  return { ...rule, fc: hasCategoryRates ? Object.fromEntries(rates) : undefined }
}

/**
 * Merges a person's changes into the current rules. Rates by cluster or tower are merged one by one, because two people
 * may change different areas. All other rules only make sense as a whole, so the person's version replaces them.
 */
export function mergeChargeRules(
  currentRules: ChargeRules,
  rulesBefore: ChargeRules,
  rulesAfter: ChargeRules,
): ChargeRules {
  const allHaveRatesBy = (area: Area) => [currentRules, rulesBefore, rulesAfter].every((rules) => isObject(rules[area]))
  const isChanged = JSON.stringify(rulesBefore) !== JSON.stringify(rulesAfter)
  return isChanged && !allHaveRatesBy('cluster') && !allHaveRatesBy('tower')
    ? rulesAfter
    : mergeChanges(currentRules, rulesBefore, rulesAfter)
}

/**
 * The rules that define where and how a charge's rate applies. When the person switches to another kind of rules, such
 * as slabs (rates by consumption), the input for the previous kind is kept. Only the visible rules are saved.
 */
export class RulesEditor extends Controller {
  scope: Scope
  pricing: Pricing
  readonly slabs: SlabRow[]
  readonly adv_slabs: SlabGroup[]
  slabConf: Pick<ChargeRules, 'slab_type' | 'adv_slab_attr'>
  readonly rowsByArea: Record<Area, AreaRow[]>
  readonly otherCharges: { name: string; value?: Amount }[]
  /** Stored slabs may overlap for a reason, so overlaps are only checked if the ranges have changed. */
  private readonly originalSlabRanges: string

  constructor(private readonly originalRules: ChargeRules = {}) {
    super()
    const { cluster, tower, slab, adv_slabs, slab_type, adv_slab_attr, oc } = originalRules
    this.rowsByArea = { cluster: toAreaRows(cluster), tower: toAreaRows(tower) }
    this.scope = cluster !== 'ALL' && this.rowsByArea.tower.length ? 'tower' : isObject(cluster) ? 'cluster' : 'ALL'
    this.slabs = toSlabRows(slab)
    this.adv_slabs = parseJsonList(adv_slabs).map((group) => ({ ...group, slab: toSlabRows(group.slab) }))
    this.pricing = this.slabs.length ? 'slab' : this.adv_slabs.length ? 'adv_slabs' : 'flat'
    this.slabConf = { slab_type, adv_slab_attr }
    this.otherCharges = Object.entries(oc ?? {}).map(([name, value]) => ({ name, value }))
    this.originalSlabRanges = this.slabRanges
  }

  /**
   * The kind of rules that the form shows. If all units have the same rules, this is the chosen `Pricing`. Otherwise,
   * it is the kind of area that has its own rates.
   */
  get ruleKind(): Pricing | Area {
    return this.scope === 'ALL' ? this.pricing : this.scope
  }

  /** Whether the rules define a rate for every unit, so that the charge needs no rate of its own. */
  get hasRateForEveryUnit(): boolean {
    if (this.scope === 'ALL') return this.pricing !== 'flat'
    const rows = this.rowsByArea[this.scope]
    const hasRate = ({ id, hasCategoryRates, rule }: AreaRow) => {
      const categories = (this.scope === 'cluster' ? createClusterCategoryLookUp(id) : flatCategories).rows
      const hasAllCategoryRates = hasCategoryRates && categories.every((category) => isFilled(rule.fc[category.id]))
      return isFilled(rule.charge) || (hasAllCategoryRates && categories.length > 0)
    }
    return rows.length > 0 && rows.every(hasRate)
  }

  get checks(): Check[] {
    const { ruleKind, slabs, adv_slabs } = this
    if (ruleKind !== 'slab' && ruleKind !== 'adv_slabs') return []
    const slabTables = ruleKind === 'slab' ? [slabs] : adv_slabs.map(({ slab }) => slab)
    const createTableChecks = (createChecks: typeof createSlabChecks) =>
      slabTables.flatMap((rows, at) => createChecks(rows, ruleKind === 'slab' ? 'slab' : `group ${at}`))
    return [
      [!slabTables.flat().length, LANG.PLEASE_ENTER_VALID_SLAB_AND_CHARGE],
      ...createTableChecks(createSlabChecks),
      ...(this.slabRanges === this.originalSlabRanges ? [] : createTableChecks(createOverlapChecks)),
    ]
  }

  get editedRules(): ChargeRules {
    const completeCharges = this.otherCharges.filter(({ name, value }) => name && isFilled(value))
    const oc = this.otherCharges.length
      ? Object.fromEntries(completeCharges.map(({ name, value }) => [name, value]))
      : undefined
    if (this.scope === 'ALL') return { ...this.originalRules, cluster: 'ALL', tower: undefined, ...this.slabRules, oc }
    const rows = this.rowsByArea[this.scope]
    const rulesById = Object.fromEntries(rows.map((row) => [row.id, toAreaRule(row)]))
    return this.scope === 'tower' && rows.length ? { tower: rulesById, oc } : { cluster: rulesById, oc }
  }

  /**
   * Chooses whether all units have the same rules, or each cluster or tower has its own. Adds a first row if there is
   * none.
   */
  setScope(scope: Scope): void {
    this.scope = scope
    if (scope !== 'ALL' && !this.rowsByArea[scope].length) this.addMore(scope)
  }

  setPricing(pricing: Pricing): void {
    this.pricing = pricing
    if (pricing === 'slab' && !this.slabs.length) this.slabs.push({ from: 0 })
    if (pricing === 'adv_slabs' && !this.adv_slabs.length) this.pushValueAdvSlabs()
  }

  pushValueAdvSlabs(): void {
    this.adv_slabs.push({ f: 0, slab: [{ from: 0 }] })
  }

  /** The clusters or towers that no other row uses. */
  getFreeAreaChoices(area: Area, row?: AreaRow): Choice[] {
    const isFree = (id: string) => id === row?.id || this.rowsByArea[area].every((other) => other.id !== id)
    const names = Object.entries(getNameTable(area === 'tower' ? 'tower' : 'block'))
    return addChoiceIfMissing(
      names.flatMap(([value, label]) => (isFree(value) ? { value, label } : [])),
      row?.id,
    )
  }

  addMore(area: Area): void {
    const [freeChoice] = this.getFreeAreaChoices(area)
    if (freeChoice)
      this.rowsByArea[area].push({ id: String(freeChoice.value), hasCategoryRates: false, rule: { fc: {} } })
  }

  addOCInput(): void {
    const text = LANG.PLEASE_ENTER_OTHER_CHARGE_NAME_AND_CHARGE_BOTH
    const checks = this.otherCharges.flatMap(({ name, value }, at): Check[] => [
      [!name, text, `other ${at} name`],
      [!isFilled(value), text, `other ${at} value`],
    ])
    if (validateForm(checks)) this.otherCharges.push({ name: '' })
  }

  private get slabRanges(): string {
    const slabTables = [this.slabs, ...this.adv_slabs.map(({ slab }) => slab)]
    return JSON.stringify(slabTables.map((rows) => rows.map(({ from, to }) => [from, to])))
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
