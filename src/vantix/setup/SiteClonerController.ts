import { isNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { SiteService } from '../api/SiteService'

/** Hands the service a pasted description, from which that builds the site's set-up. */
export class SiteClonerController extends Controller {
  inputJson = ''
  /** The text that last passed the check. */
  private validated = ''

  get jsonValid(): boolean {
    return this.inputJson === this.validated
  }

  get mayClone(): boolean {
    return this.jsonValid && this.inputJson !== ''
  }

  validate(): void {
    this.inputJson = this.inputJson.trim()
    if (!this.inputJson || isJson(this.inputJson)) this.validated = this.inputJson
  }

  async cloneSite(): Promise<void> {
    if (!this.mayClone) return
    const reply = await this.sendWrite('clone', () => SiteService.cloneSite(JSON.parse(this.inputJson)), {
      isAccepted: isNoError,
    })
    if (reply) this.inputJson = this.validated = ''
  }
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text)
    return true
  } catch {
    return false
  }
}
