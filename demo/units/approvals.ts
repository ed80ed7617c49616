import { createCrudHandlers } from '../core/crudHandlers'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { lakeviewOnly } from '../core/perSite'
import { registerUnit } from './register'

interface Approval {
  id: number
  type: string
  status: string
  data: AnyRecord[]
  remarks?: string | null
}

const createUnitRequest = (flatNo: string, name: string, phoneNo: number) => ({
  type: 'ADD_USER',
  data: [{ tower: 'D', flatNo, flatCategory: 2, name, phoneNo, email: null, tenant: 0 }],
})

const createSignUpRequest = (flat_no: string, name: string, phone_no: string) => ({
  type: 'USER_REGISTRATION',
  data: [{ flat_no, name, phone_no, email: `${name.toLowerCase().replace(' ', '.')}@demo.example`, intercom: '0214' }],
})

const approvalRequests = lakeviewOnly((): Approval[] => [
  { id: 1, status: 'PENDING', ...createUnitRequest('-1101', 'Gauri Kulkarni', 9_811_000_001) },
  { id: 2, status: 'REQUESTED', ...createSignUpRequest('B-204', 'Omar Siddiqui', '9811000002') },
  { id: 3, status: 'PENDING', ...createSignUpRequest('C-502', 'Helen Dsouza', '9811000003') },
  { id: 4, status: 'APPROVED', ...createSignUpRequest('A-303', 'Tarun Jain', '9811000004') },
  {
    id: 5,
    status: 'REJECTED',
    ...createUnitRequest('-1102', 'Bina Sen', 9_811_000_005),
    remarks: 'The sale deed is missing.',
  },
])

const requestHandlers = createCrudHandlers(approvalRequests, {
  name: 'request',
  filters: { type: 'type', status: 'status' },
  jsonFields: ['data'],
  getComputedFields: ({ status = 'PENDING' }) => ({ status }),
})

const approveRequest: Handler = (call, site) => {
  const request = approvalRequests(site).find(({ id }) => id === call.body.id)
  if (!request) return refusal('There is no such request.')
  const outcome = request.type === 'ADD_USER' && registerUnit(site, { ...request.data[0], allow_multiple: 1 })
  if (outcome && outcome.status === 'error') return outcome
  request.status = 'APPROVED'
  return success(undefined, 'The request has been approved.')
}

const SIGN_UP_FIELDS = [
  { type: 'text', name: 'Name', col_name: 'name' },
  { type: 'text', name: 'Email', col_name: 'email' },
  { type: 'number', name: 'Intercom', col_name: 'intercom' },
]

export const approvalRoutes: Routes = {
  'GET main/getapprovaldata': requestHandlers.list(),
  'POST main/adddataforapproval': requestHandlers.add,
  'POST main/updateapprovaldata': requestHandlers.update,
  'POST main/approvalchangestatus': requestHandlers.update,
  'POST main/rejectdata': requestHandlers.update,
  'POST main/approvedata': approveRequest,
  'GET main/getform': () => success({ fields: SIGN_UP_FIELDS }),
}
