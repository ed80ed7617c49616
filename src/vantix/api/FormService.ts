import { encodedPath } from '@/common/http/address'
import type { SiteId } from '@/common/session/sessionRecord'
import type { StoredField, StoredForm } from '@/vantix/records/form'
import type { Draft } from '@/vantix/records/node'
import { deleteCall, formService, get, post, put } from './maintenanceService'
import { only } from './shapes'

const V2 = 'v2/society/{site}/'

type ById = { id: number }
type FormFields = ById & { field_ids: number[] }
type NewForm = { Name: string; type: string; society_id: SiteId }

const fieldPath = ({ id }: ById) => V2 + encodedPath`field/${id}`
const fieldsPath = ({ id }: ById) => V2 + encodedPath`form/${id}/field`

/** Copies the global forms of these types into the site. */
const clone = post<{ successes?: StoredForm[] }, { types: readonly string[] }>(`${V2}global/forms/clone`)

// prettier-ignore
export const FormService = formService({
  getAllFields: get<StoredField[], { tag: string }>(`${V2}field`),
  addFields: post<StoredField, Draft<StoredField, 'name' | 'col_name' | 'type'>>(`${V2}field`),
  updateField: put<StoredField, Draft<StoredField, 'id'>>(`${V2}field`),
  deleteField: deleteCall<unknown, ById>(fieldPath, only()),

  getForm: get<StoredForm, { type: string }>(`${V2}form`),
  getAllForm: get<StoredForm[], { type: string | readonly string[] }>(`${V2}form/type/all`, ({ type }) => ({ type: String(type) })),
  getFormsByIds: get<StoredForm[], { form_ids: number[] }>('v1/society/{site}/getformsbyids', ({ form_ids }) => ({ 'form_ids[]': form_ids })),
  createForm: post<StoredForm, NewForm>(`${V2}form`),
  deleteForm: deleteCall<unknown, Draft<StoredForm, 'id'>>(`${V2}form`),
  cloneForm: clone,
  cloneAllForms: clone,

  getFieldsByForm: get<StoredField[], ById>(fieldsPath, only()),
  attachFieldToForm: put<unknown, FormFields>(fieldsPath, only('field_ids')),
  detachFieldFromForm: deleteCall<unknown, FormFields>(fieldsPath, only('field_ids')),
})
