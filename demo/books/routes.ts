// The reads that several areas share. An area's own reads and its writes stand in that area's routes.
import type { Routes } from '../core/route'
import { taxRegister } from './taxes'

export const bookRoutes: Routes = {
  'GET main/getTax': taxRegister.list(),
}
