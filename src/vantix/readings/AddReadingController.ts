import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm } from '@/common/ui/inputs/checks'
import { convertStrings, IotService, isIotSuccess } from '../api/IotService'
import type { FieldHost } from '../forms/fieldHost'
import type { Values } from '../forms/fieldValues'
import { hasMatchingEntry, createOneTimeWrite } from '../frame/oneTimeWrite'
import { findFormField, site } from '../frame/siteCaches'
import { getFieldValues } from '../frame/UtilService'
import { FORM_TYPE } from '../records/constants'
import { parseRules, type PPMField, type PPMForm } from '../records/form'
import { parseStoredList } from '../records/node'
import { createReadingBody, createReadingChecks } from './reading'

export interface AddReadingProps {
  /** The asset. */
  parentObj: { _ID: number }
  formData: Values
}

export class AddReadingController extends Controller implements FieldHost {
  readonly formType = FORM_TYPE.READING
  readonly permissions = getRights(getSignedInUser().permissions, 'PPM_WRK')
  private enteredValues: Values
  private readonly writeIfNotStored = createOneTimeWrite()

  constructor(private readonly props: AddReadingProps) {
    super()
    this.enteredValues = { ...props.formData }
  }

  /**
   * The entered values. Missing standard fields get an empty text, so that the dialog shows them. This is a getter,
   * because the forms may load after the dialog has opened.
   */
  get values(): Values {
    const systemFields = this.form?.fields.filter(({ is_system }) => is_system) ?? []
    return { ...Object.fromEntries(systemFields.map(({ name }) => [name, ''])), ...this.enteredValues }
  }

  get fields(): PPMField[] {
    return Object.keys(this.values).flatMap((key) => (key !== 'Sequence No' && findFormField(key, this.formType)) || [])
  }

  private get form(): PPMForm | undefined {
    return site.allForms[this.formType]
  }

  onBlur(key: string, value: unknown): void {
    this.enteredValues[key] = value
  }

  /**
   * The form's rules compute other fields from this one. If a rule no longer gives a result, its computed value is
   * removed, unless the person has changed it.
   */
  onChangeField(key: string, value: unknown): void {
    const ruleField = this.form?.mf[key] ?? {}
    const previousValues = getFieldValues(ruleField, this.values)
    this.enteredValues[key] = value
    const computedValues = getFieldValues(ruleField, this.values)
    for (const { what } of parseRules(ruleField)) {
      const wasComputed = what in previousValues && String(previousValues[what]) === String(this.enteredValues[what])
      if (what in computedValues || wasComputed) this.enteredValues[what] = computedValues[what] ?? ''
    }
  }

  removeField({ name }: PPMField): void {
    delete this.enteredValues[name]
  }

  async save(): Promise<boolean> {
    if (!validateForm(createReadingChecks(this.values))) return false
    const data = createReadingBody(this.values)
    const sendReading = data._ID ? IotService.updateAssetReading : IotService.addAssetReading
    const device = this.props.parentObj._ID
    const isStored = async () =>
      hasMatchingEntry(
        parseStoredList((await IotService.getAssetReadings({ device })).data?.efficiency),
        convertStrings(data),
      )
    const sendOnce = () => this.writeIfNotStored(() => sendReading({ device, data }), isStored)
    return Boolean(await this.sendWrite('save', sendOnce, { isAccepted: isIotSuccess, isRepeatable: true }))
  }
}
