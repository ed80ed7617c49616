import { watch } from 'vue'
import { Controller } from '@/common/screen/Controller'
import { removeOldToasts } from '@/common/toast'
import { closeOnBack, closeTopmost } from '@/common/ui/dialogs/backStack'
import type { LoginController } from './LoginController'

/**
 * The views of one screen, each with its sub-heading; the first is the screen's own, usually its list.
 * `ViewSwitch` draws them and starts this. A short form is a dialog; a long form or a document is a view.
 */
export class ViewStack<Name extends string> extends Controller {
  readonly first: Name
  /** The views that were left open under the present one, not counting the first. */
  private under: Name[] = []
  /** Another number each time a view opens or the screen is left. */
  private opening = 0

  constructor(
    private readonly shell: LoginController,
    private readonly headings: Record<Name, string>,
    /** Whether leaving the view would lose something. For changes that no field shows, such as a removed row. */
    private readonly changed?: () => boolean,
  ) {
    super()
    this.first = Object.keys(headings)[0] as Name
  }

  /** Another screen may have asked for it, as in `changeModWithView('user', 'create')`. */
  get view(): Name {
    const { view } = this.shell.navigation.ownPageView
    return Object.hasOwn(this.headings, view) ? (view as Name) : this.first
  }

  get heading(): string {
    return this.headings[this.view]
  }

  /** Where Back leads. */
  get previous(): Name {
    return this.under.at(-1) ?? this.first
  }

  override start(): void {
    this.onEnd(watch(() => this.heading, this.showHeading, { immediate: true }))
    this.onEnd(() => this.opening++)
    this.onEnd(watch(() => this.view, removeOldToasts))
    this.onEnd(closeOnBack(() => this.view !== this.first && this.view, this.close, { hasChanges: this.changed }))
  }

  /** Shows a view without asking about unsaved changes. Back leads from it to the first view. */
  show(view: Name): void {
    this.under = []
    this.turnTo(view)
  }

  /** Back leads from there to the view that is shown now, such as from a form to the record's details. */
  showAbove(view: Name): void {
    if (view !== this.view && this.view !== this.first) this.under.push(this.view)
    else if (view !== this.view) this.under = []
    this.turnTo(view)
  }

  /** Returns without asking: after a save. */
  close(): void {
    this.turnTo(this.under.pop() ?? this.first)
  }

  /** For a reply that leads on: whether the person has stayed in the view that is open now. */
  createStayCheck(): () => boolean {
    const { opening } = this
    return () => opening === this.opening
  }

  /** Closes the view once its form is saved, unless the person has left it meanwhile. Answers what the save does. */
  async closeAfter(save: Promise<boolean>): Promise<boolean> {
    const isHere = this.createStayCheck()
    const isSaved = await save
    if (isSaved && isHere()) this.close()
    return isSaved
  }

  /** The person's Back or Cancel: a changed form asks first. */
  back(): void {
    if (!closeTopmost()) this.close()
  }

  private turnTo(view: Name): void {
    this.opening++
    this.shell.navigation.ownPageView.view = view
  }

  private showHeading(): void {
    this.shell.navigation.changeModIcon(this.heading)
  }
}
