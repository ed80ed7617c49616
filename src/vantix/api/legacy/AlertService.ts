import { deleteCall, get, maintenanceService, post, put } from '../maintenanceService'
import { only } from '../shapes'

type Page = { page_no?: number } | void

export const AlertService = maintenanceService({
  getAllAlert: get<unknown[], Page>('v1/society/{site}/alert', (page) => (page?.page_no ? page : { get_all: 1 })),
  addAlert: post<unknown, object>('v1/society/{site}/addalert'),
  updateAlert: post<unknown, object>('v1/society/{site}/updatealert'),
  getAlertConfig: get('v1/society/{site}/alertconfig'),
  // Here adding is the PUT, and changing the POST.
  addAlertConfig: put<unknown, object>('v1/society/{site}/alertconfig'),
  updateAlertConfig: post<unknown, object>('v1/society/{site}/alertconfig'),
  deleteAlertConfig: deleteCall<unknown, { id: number }>('v1/society/{site}/alertconfig', only('id')),
})
