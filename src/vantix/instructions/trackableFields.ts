import { site } from '../frame/siteCaches'
import { FORM_TYPE } from '../records/constants'
import type { Instruction } from '../records/instruction'

export type FieldLink = NonNullable<Instruction['data']>

/** Returns the asset fields that can store the answer to this instruction, which is a checklist question. */
export function getLinkableAssetFields(instruction: Pick<Instruction, 'type'>): FieldLink[] {
  return (site.allForms[FORM_TYPE.ASSET]?.fields ?? [])
    .filter(({ type, name }) => type.toLowerCase().includes(instruction.type) && !/name/i.test(name))
    .map(({ id, name, col_name, type }) => ({ fld: { id, name, col_name, type } }))
}
