import type { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'

/** The controller of a short form that asks the service while it is filled in. Any other short form is an `ask`. */
export interface Editor extends Controller {
  readonly heading: string
  readonly fields: object
  /** Stands below the fields, and does not stop a save. */
  readonly warning?: string
  form: object
  /** True closes the dialog. */
  save(): Promise<boolean>
}

/** Shows the editor's form as a dialog. It starts and ends with the dialog. */
export async function openEditorDialog(editor: Editor): Promise<void> {
  editor.start()
  await openDialog(() => import('./EditorDialog.vue'), { editor })
  editor.end()
}
