import { hasNoError } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { SiteService } from '../api/SiteService'

/** Sends a pasted JSON description to the service, which sets up the site accordingly. */
export class SiteClonerController extends Controller {
  inputJson = ''
  private validatedText = ''

  get jsonValid(): boolean {
    return this.inputJson === this.validatedText
  }

  get canClone(): boolean {
    return this.jsonValid && this.inputJson !== ''
  }

  validate(): void {
    this.inputJson = this.inputJson.trim()
    if (!this.inputJson || isJson(this.inputJson)) this.validatedText = this.inputJson
  }

  async cloneSite(): Promise<void> {
    if (!this.canClone) return
    const reply = await this.sendWrite('clone', () => SiteService.cloneSite(JSON.parse(this.inputJson)), {
      isAccepted: hasNoError,
    })
    if (reply) this.inputJson = this.validatedText = ''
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
