import { watch } from 'vue'
import { Controller } from '@/common/screen/Controller'
import { removeOldErrorsAndHints } from '@/common/toast'
import { closeViewOnBack, closeTopmostView } from '@/common/ui/dialogs/backStack'
import type { LoginController } from './LoginController'

/**
 * The views of one screen, each with its sub-heading. The first one is usually the list. `ViewSwitch` draws them and
 * calls `start`.
 * Use a view for a long form or a document, and a dialog for a short form.
 */
export class ViewStack<Name extends string> extends Controller {
  readonly firstView: Name
  /** The views to which Back returns, without the first one. */
  private previousViews: Name[] = []
  /** Increases whenever the view changes or the screen is left. */
  private changeCount = 0

  constructor(
    private readonly shell: LoginController,
    private readonly headings: Record<Name, string>,
    /**
     * Whether leaving the view would lose changes. Pass this if a form has changes that no field shows, such as a
     * removed row. It replaces the usual check of the fields.
     */
    private readonly hasChanges?: () => boolean,
  ) {
    super()
    this.firstView = Object.keys(headings)[0] as Name
  }

  /**
   * Read from the navigation, because a different screen can choose the view, for example with
   * `changeModWithView('user', 'create')`.
   */
  get view(): Name {
    const { view } = this.shell.navigation.ownPageView
    return Object.hasOwn(this.headings, view) ? (view as Name) : this.firstView
  }

  get heading(): string {
    return this.headings[this.view]
  }

  get previousView(): Name {
    return this.previousViews.at(-1) ?? this.firstView
  }

  override start(): void {
    this.onEnd(watch(() => this.heading, this.updateSubHeading, { immediate: true }))
    this.onEnd(() => this.changeCount++)
    this.onEnd(watch(() => this.view, removeOldErrorsAndHints))
    this.onEnd(
      closeViewOnBack(() => this.view !== this.firstView && this.view, this.close, { hasChanges: this.hasChanges }),
    )
  }

  /** Shows a view without asking about unsaved changes. Back then returns to the first view. */
  show(view: Name): void {
    this.previousViews = []
    this.switchTo(view)
  }

  /** Shows another view. Back then returns to the view that is open now. */
  showSubview(view: Name): void {
    if (view !== this.view && this.view !== this.firstView) this.previousViews.push(this.view)
    else if (view !== this.view) this.previousViews = []
    this.switchTo(view)
  }

  /** Returns to the previous view without asking about unsaved changes, for example after a save. */
  close(): void {
    this.switchTo(this.previousViews.pop() ?? this.firstView)
  }

  /** Returns a function that tells later whether the person has stayed in the view that is open now. */
  createStillOpenCheck(): () => boolean {
    const { changeCount } = this
    return () => changeCount === this.changeCount
  }

  async closeAfterSave(save: Promise<boolean>): Promise<boolean> {
    const isViewStillOpen = this.createStillOpenCheck()
    const isSaved = await save
    if (isSaved && isViewStillOpen()) this.close()
    return isSaved
  }

  /** For the buttons "Back" and "Cancel". If there are unsaved changes, the person is asked before the view closes. */
  goBack(): void {
    if (!closeTopmostView()) this.close()
  }

  private switchTo(view: Name): void {
    this.changeCount++
    this.shell.navigation.ownPageView.view = view
  }

  private updateSubHeading(): void {
    this.shell.navigation.changeModIcon(this.heading)
  }
}
