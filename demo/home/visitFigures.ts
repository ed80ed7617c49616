// What the home's widgets ask about visits.
import { success, type Routes } from '../core/route'
import { visits } from '../visitors/visits'

export const visitFigureRoutes: Routes = {
  'GET visitor/v2/society/:site/getactivevisit': (_, site) =>
    success(visits(site).filter(({ allow, out_time }) => !out_time && (allow == null || Number(allow)))),
}
