import { inject, provide, type InjectionKey } from 'vue'
import type { Rights } from '@/common/rights/hasRight'
import type { PickedEmployee } from '../pickers/pickAssignee'
import type { AssetDisplay, Vendor } from '../records/asset'
import type { PPMField } from '../records/form'
import type { Location } from '../records/location'
import type { Values } from './fieldValues'

/**
 * What the field inputs need of the viewer or form around them; its controller can implement this. Inputs open their
 * pickers and upload their files themselves, and only tell the outcome. A picker without its operation is disabled.
 */
export interface FieldHost {
  readonly values: Values
  readonly formType: string
  /** Where its files are stored. Default: with the assets'. */
  readonly folder?: string
  /** It saves or collects what is entered as an input is left, and itself asks before that would be lost. */
  readonly savesItself?: boolean
  /** It saves at once, also a file that arrives when its view has gone: nobody needs to wait for an upload. */
  readonly savesLate?: boolean
  /** Nothing is stored before its own Save, so removing a file asks nothing. */
  readonly isDraft?: boolean
  /** Either right enables the inputs. */
  readonly permissions: Pick<Rights, 'create' | 'update'>

  /** A value is finished: its input was left (changed or not), a choice made, a file added or removed. */
  onBlur(key: string, value: unknown, field: PPMField): unknown
  /** Each change of a number or a time while it is typed, for forms that compute other fields from it. */
  onChangeField?(key: string, value: unknown): unknown

  updateEmployee?(employee: PickedEmployee): unknown
  selectLocation?(location: Location): unknown

  readonly selectedAsset?: AssetDisplay | null
  /** Where the asset picker looks, instead of in the site's list: usually `searchAsset` of the pickers. */
  searchAsset?(text: string): Promise<AssetDisplay[]>
  associateAsset?(asset: AssetDisplay): unknown
  /** Makes the chosen asset's name a link. */
  openAssetView?(asset: AssetDisplay): unknown

  readonly selectedVendor?: Vendor | null
  associateVendor?(vendor: Vendor): unknown
}

const FIELD_HOST: InjectionKey<FieldHost> = Symbol()

/** In the view that places field inputs. */
export const provideFieldHost = (host: FieldHost) => provide(FIELD_HOST, host)

export const useFieldHost = () => inject(FIELD_HOST)!
