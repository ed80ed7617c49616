import { taxRegister } from '../books/taxes'
import type { Routes } from '../core/route'

export const tariffRoutes: Routes = {
  'POST main/society/:society/tax': taxRegister.add,
  'PUT main/society/:society/tax': taxRegister.change,
}
