import { deleteCall, formService, get, maintenanceService, post } from '../maintenanceService'

type OfType = { form_type: string; default?: 0 | 1 }

const withDefault = (query: OfType) => ({ ...query, default: query.default ?? 0 })

export const CustomFormService = {
  ...formService({
    getAllFormByType: get<unknown[], OfType>('v1/society/{site}/getforms', withDefault),
    addForm: post<unknown, object>('v1/society/{site}/addform'),
    addCloneForm: post<unknown, object>('v1/society/{site}/addformfield'),
    updateForm: post<unknown, object>('v1/society/{site}/updateform'),
    deleteForm: deleteCall<unknown, object>('v1/society/{site}/deleteform'),

    getAllFieldsByType: get<unknown[], OfType>('v1/society/{site}/getfields', withDefault),
    getAllFieldsByTypeAndName: get<unknown[], { form_type: string; form_name: string }>('v1/society/{site}/getfields'),
    getFieldsByFormId: get<unknown[], { form_id: number }>('v1/society/{site}/getfieldsbyformid'),
    addFormField: post<unknown, object>('v1/society/{site}/addfield'),
    updateFormField: post<unknown, object>('v1/society/{site}/updatefield'),
    deleteField: deleteCall<unknown, object>('v1/society/{site}/deletefield'),
  }),
  ...maintenanceService({
    getTaskChecklist: get<unknown[], { task_id: number }>('v1/society/{site}/gettaskchecklist'),
    addtaskchecklist: post<unknown, object>('v1/society/{site}/addtaskchecklist'),
  }),
}
