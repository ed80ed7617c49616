import { rightsOn } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { signedInUser } from '@/common/session/session'
import type { FieldHost } from '@/vantix/forms/fieldHost'
import type { Values } from '@/vantix/forms/fieldValues'
import { fieldOf, site } from '@/vantix/frame/siteCaches'
import { STOCK_CONSTANT } from '@/vantix/records/constants'
import type { PPMField } from '@/vantix/records/form'

// prettier-ignore
const removeField = [
  'Category', 'Name', 'HSN Code', 'Unit', 'Location', 'Tax', 'Bar Code', 'Qr Code', 'watt', 'Serial #', 'Invoice Doc',
  'Hardware', 'Model', 'Specification', 's.no', 'strength', 'Code', 'Type', 'text', 'number',
]

/** The fields of the site's item form. Neither a request nor an order has a place for their values. */
export class ItemFieldValues extends Controller implements FieldHost {
  readonly formType = STOCK_CONSTANT.FORM_TYPE.ITEM_FORM
  readonly permissions = rightsOn(signedInUser().permissions, 'PPMTSK')
  private readonly entered: Values = {}

  get values(): Values {
    const offered = site.allForms[this.formType]?.fields.filter(({ name }) => !removeField.includes(name)) ?? []
    return { ...Object.fromEntries(offered.map(({ name }) => [name, ''])), ...this.entered }
  }

  get fields(): PPMField[] {
    const names = Object.keys(this.values).filter((name) => name !== 'Sequence No')
    return names.flatMap((name) => fieldOf(name, this.formType) ?? [])
  }

  onBlur(key: string, value: unknown): void {
    this.entered[key] = value ?? ''
  }

  attachField({ name }: PPMField): void {
    this.entered[name] = ''
  }
}
