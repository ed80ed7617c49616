import { encodedPath } from '@/common/http/address'
import type { SiteId } from '@/common/session/sessionRecord'
import type { StoredField, StoredForm } from '@/vantix/records/form'
import type { Draft } from '@/vantix/records/node'
import { deleteCall, createFormService, get, post, put } from './createService'
import { pickFields } from './inputSteps'

const V2_PATH = 'v2/society/{site}/'

type ById = { id: number }
type FormFields = ById & { field_ids: number[] }
type NewForm = { Name: string; type: string; society_id: SiteId }

const getFieldPath = ({ id }: ById) => V2_PATH + encodedPath`field/${id}`
const getFormFieldsPath = ({ id }: ById) => V2_PATH + encodedPath`form/${id}/field`

/** Creates the site's own forms of these types, as copies of the service's global forms. */
const cloneGlobalForms = post<{ successes?: StoredForm[] }, { types: readonly string[] }>(
  `${V2_PATH}global/forms/clone`,
)

// prettier-ignore
export const FormService = createFormService({
  getAllFields: get<StoredField[], { tag: string }>(`${V2_PATH}field`),
  addFields: post<StoredField, Draft<StoredField, 'name' | 'col_name' | 'type'>>(`${V2_PATH}field`),
  updateField: put<StoredField, Draft<StoredField, 'id'>>(`${V2_PATH}field`),
  deleteField: deleteCall<unknown, ById>(getFieldPath, pickFields()),

  getForm: get<StoredForm, { type: string }>(`${V2_PATH}form`),
  getAllForm: get<StoredForm[], { type: string | readonly string[] }>(`${V2_PATH}form/type/all`, ({ type }) => ({ type: String(type) })),
  getFormsByIds: get<StoredForm[], { form_ids: number[] }>('v1/society/{site}/getformsbyids', ({ form_ids }) => ({ 'form_ids[]': form_ids })),
  createForm: post<StoredForm, NewForm>(`${V2_PATH}form`),
  deleteForm: deleteCall<unknown, Draft<StoredForm, 'id'>>(`${V2_PATH}form`),
  cloneForm: cloneGlobalForms,
  cloneAllForms: cloneGlobalForms,

  getFieldsByForm: get<StoredField[], ById>(getFormFieldsPath, pickFields()),
  attachFieldToForm: put<unknown, FormFields>(getFormFieldsPath, pickFields('field_ids')),
  detachFieldFromForm: deleteCall<unknown, FormFields>(getFormFieldsPath, pickFields('field_ids')),
})
