import { createCrudHandlers } from '../core/collection'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { lakeviewOnly } from '../core/share'
import { registerUnit } from './register'

interface Approval {
  id: number
  type: string
  status: string
  data: AnyRecord[]
  remarks?: string | null
}

const unit = (flatNo: string, name: string, phoneNo: number) => ({
  type: 'ADD_USER',
  data: [{ tower: 'D', flatNo, flatCategory: 2, name, phoneNo, email: null, tenant: 0 }],
})

const signUp = (flat_no: string, name: string, phone_no: string) => ({
  type: 'USER_REGISTRATION',
  data: [{ flat_no, name, phone_no, email: `${name.toLowerCase().replace(' ', '.')}@demo.example`, intercom: '0214' }],
})

const requests = lakeviewOnly((): Approval[] => [
  { id: 1, status: 'PENDING', ...unit('-1101', 'Gauri Kulkarni', 9_811_000_001) },
  { id: 2, status: 'REQUESTED', ...signUp('B-204', 'Omar Siddiqui', '9811000002') },
  { id: 3, status: 'PENDING', ...signUp('C-502', 'Helen Dsouza', '9811000003') },
  { id: 4, status: 'APPROVED', ...signUp('A-303', 'Tarun Jain', '9811000004') },
  { id: 5, status: 'REJECTED', ...unit('-1102', 'Bina Sen', 9_811_000_005), remarks: 'The sale deed is missing.' },
])

const register = createCrudHandlers(requests, {
  name: 'request',
  filters: { type: 'type', status: 'status' },
  jsonFields: ['data'],
  getComputedFields: ({ status = 'PENDING' }) => ({ status }),
})

const approve: Handler = (call, site) => {
  const request = requests(site).find(({ id }) => id === call.body.id)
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
  'GET main/getapprovaldata': register.list(),
  'POST main/adddataforapproval': register.add,
  'POST main/updateapprovaldata': register.update,
  'POST main/approvalchangestatus': register.update,
  'POST main/rejectdata': register.update,
  'POST main/approvedata': approve,
  'GET main/getform': () => success({ fields: SIGN_UP_FIELDS }),
}
