import { deleteCall, get, createMaintenanceService, post, put } from '../createService'
import { pickFields } from '../inputSteps'

type Page = { page_no?: number } | void

export const AlertService = createMaintenanceService({
  getAllAlert: get<unknown[], Page>('v1/society/{site}/alert', (page) => (page?.page_no ? page : { get_all: 1 })),
  addAlert: post<unknown, object>('v1/society/{site}/addalert'),
  updateAlert: post<unknown, object>('v1/society/{site}/updatealert'),
  getAlertConfig: get('v1/society/{site}/alertconfig'),
  // Not a mistake: here, PUT adds a record and POST updates one.
  addAlertConfig: put<unknown, object>('v1/society/{site}/alertconfig'),
  updateAlertConfig: post<unknown, object>('v1/society/{site}/alertconfig'),
  deleteAlertConfig: deleteCall<unknown, { id: number }>('v1/society/{site}/alertconfig', pickFields('id')),
})
