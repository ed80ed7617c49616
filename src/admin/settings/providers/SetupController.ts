import { AdminScreen } from '@/admin/shell/Screen'
import { LANG } from '@/common/language/texts'
import { askQuestion, type Field } from '@/common/ui/dialogs/ask'
import { createForm } from '@/common/ui/inputs/fields'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { getChangedFields, isSettingOn, parseMap, type Entries } from '../entries'
import { setupService, type SetupRecord } from './setupService'

/** Keeps a provider's names for its credentials apart from the form's own. */
const CREDENTIAL = 'credential '

function fieldsOf({ data, enable }: SetupRecord): Record<string, Field> {
  const masked = Object.entries(parseMap(parseMap(data)?.credentials) ?? {}).map(([label, value]) => [
    CREDENTIAL + label,
    { type: 'password', label, initialValue: String(value ?? '') },
  ])
  return {
    ...Object.fromEntries(masked),
    enable: { type: 'checkbox', label: LANG.ENABLE, initialValue: isSettingOn(enable) },
  }
}

function dataWith(sent: SetupRecord['data'], typed: Entries): SetupRecord['data'] {
  const data = parseMap(sent)
  if (!data || !Object.keys(typed).length) return data && typeof sent !== 'string' ? JSON.stringify(data) : sent
  const changed = Object.entries(typed).map(([name, value]) => [name.slice(CREDENTIAL.length), value])
  return JSON.stringify({ ...data, credentials: { ...parseMap(data.credentials), ...Object.fromEntries(changed) } })
}

/** The society's links to outside services. */
export class SetupController extends AdminScreen {
  readonly stored = this.addController(new LoadedList<SetupRecord>(setupService.getCallSetup))
  readonly catalogue = this.addController(new LoadedList<SetupRecord>(setupService.getCallSetupMerchants))

  override start(): void {
    void this.stored.load()
    void this.catalogue.load()
  }

  async selectSaveMasterSetup(record: SetupRecord, action: 'update' | 'add'): Promise<void> {
    const fields = fieldsOf(record)
    await askQuestion({
      heading: record.service,
      lines: record.url ? [record.url] : [],
      fields,
      note: record.data && !parseMap(record.data) ? LANG.STORED_VALUE_UNREADABLE : undefined,
      okLabel: LANG.SAVE,
      onSave: (answers) =>
        this.saveMerchantsData(record, action, getChangedFields<Entries>(createForm(fields), answers)),
    })
  }

  private async saveMerchantsData(
    record: SetupRecord,
    action: string,
    { enable, ...typed }: Entries,
  ): Promise<boolean> {
    const save = async () => {
      const now = action === 'update' ? await this.stored.loadCurrentVersion(record) : record
      return setupService.saveSetup({
        data: dataWith(now.data, typed),
        enable: enable === undefined ? now.enable : Number(enable),
        id: action === 'update' ? now.id : undefined,
        service: now.service,
        type: now.type,
        url: now.url,
      })
    }
    if (!(await this.sendWrite(`save ${record.id}`, save))) return false
    void this.stored.reload()
    return true
  }
}
