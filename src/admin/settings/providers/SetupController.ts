import { AdminScreen } from '@/admin/shell/AdminScreen'
import { LANG } from '@/common/language/texts'
import { openPrompt, type Field } from '@/common/ui/dialogs/ask'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getChangedFields, isSettingOn, parseSettingsObject, type SettingValues } from '../settingsEntries'
import { setupService, type SetupRecord } from './setupService'

/** The prefix prevents a credential from having the same key as another field of the form, such as `enable`. */
const CREDENTIAL_PREFIX = 'credential '

function createSetupFields({ data, enable }: SetupRecord): Record<string, Field> {
  const credentialFields = Object.entries(parseSettingsObject(parseSettingsObject(data)?.credentials) ?? {}).map(
    ([label, value]) => [CREDENTIAL_PREFIX + label, { type: 'password', label, initialValue: String(value ?? '') }],
  )
  return {
    ...Object.fromEntries(credentialFields),
    enable: { type: 'checkbox', label: LANG.ENABLE, initialValue: isSettingOn(enable) },
  }
}

function mergeCredentialsIntoData(
  storedData: SetupRecord['data'],
  changedCredentials: SettingValues,
): SetupRecord['data'] {
  const data = parseSettingsObject(storedData)
  if (!data || !Object.keys(changedCredentials).length)
    return data && typeof storedData !== 'string' ? JSON.stringify(data) : storedData
  const credentials = Object.entries(changedCredentials).map(([name, value]) => [
    name.slice(CREDENTIAL_PREFIX.length),
    value,
  ])
  return JSON.stringify({
    ...data,
    credentials: { ...parseSettingsObject(data.credentials), ...Object.fromEntries(credentials) },
  })
}

/** The society's connections to external services. */
export class SetupController extends AdminScreen {
  readonly storedSetups = this.addController(new LoadedList<SetupRecord>(setupService.getCallSetup))
  readonly catalogue = this.addController(new LoadedList<SetupRecord>(setupService.getCallSetupMerchants))

  override start(): void {
    void this.storedSetups.load()
    void this.catalogue.load()
  }

  /** Opens the form of a connection to an external service. A new connection is based on a record of `catalogue`. */
  async selectSaveMasterSetup(record: SetupRecord, action: 'update' | 'add'): Promise<void> {
    const fields = createSetupFields(record)
    await openPrompt({
      heading: record.service,
      lines: record.url ? [record.url] : [],
      fields,
      note: record.data && !parseSettingsObject(record.data) ? LANG.STORED_VALUE_UNREADABLE : undefined,
      okLabel: LANG.SAVE,
      onSave: (answers) =>
        this.saveMerchantsData(record, action, getChangedFields<SettingValues>(createForm(fields), answers)),
    })
  }

  private async saveMerchantsData(
    record: SetupRecord,
    action: string,
    { enable, ...changedCredentials }: SettingValues,
  ): Promise<boolean> {
    const save = async () => {
      const current = action === 'update' ? await this.storedSetups.loadCurrentVersion(record) : record
      return setupService.saveSetup({
        data: mergeCredentialsIntoData(current.data, changedCredentials),
        enable: enable === undefined ? current.enable : Number(enable),
        id: action === 'update' ? current.id : undefined,
        service: current.service,
        type: current.type,
        url: current.url,
      })
    }
    if (!(await this.sendWrite(`save ${record.id}`, save))) return false
    void this.storedSetups.reload()
    return true
  }
}
