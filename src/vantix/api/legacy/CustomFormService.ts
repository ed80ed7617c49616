import { deleteCall, createFormService, get, createMaintenanceService, post } from '../createService'

type FormTypeQuery = { form_type: string; default?: 0 | 1 }

const fillMissingDefault = (query: FormTypeQuery) => ({ ...query, default: query.default ?? 0 })

export const CustomFormService = {
  ...createFormService({
    getAllFormByType: get<unknown[], FormTypeQuery>('v1/society/{site}/getforms', fillMissingDefault),
    addForm: post<unknown, object>('v1/society/{site}/addform'),
    addCloneForm: post<unknown, object>('v1/society/{site}/addformfield'),
    updateForm: post<unknown, object>('v1/society/{site}/updateform'),
    deleteForm: deleteCall<unknown, object>('v1/society/{site}/deleteform'),

    getAllFieldsByType: get<unknown[], FormTypeQuery>('v1/society/{site}/getfields', fillMissingDefault),
    getAllFieldsByTypeAndName: get<unknown[], { form_type: string; form_name: string }>('v1/society/{site}/getfields'),
    getFieldsByFormId: get<unknown[], { form_id: number }>('v1/society/{site}/getfieldsbyformid'),
    addFormField: post<unknown, object>('v1/society/{site}/addfield'),
    updateFormField: post<unknown, object>('v1/society/{site}/updatefield'),
    deleteField: deleteCall<unknown, object>('v1/society/{site}/deletefield'),
  }),
  ...createMaintenanceService({
    getTaskChecklist: get<unknown[], { task_id: number }>('v1/society/{site}/gettaskchecklist'),
    addtaskchecklist: post<unknown, object>('v1/society/{site}/addtaskchecklist'),
  }),
}
