import { CEDAR_UUID, LAKEVIEW_UUID as site_uuid } from '@demo/maintenance/sites'
import { describe, expect, expectTypeOf, test, vi } from 'vitest'
import type { SiteId } from '@/common/session/sessionRecord'
import { openAddress, demo, getShownMessages } from '@/common/testing/harness'
import { storedLinkedSites } from './AuthService'
import { AMCService } from './AMCService'
import { AssetService } from './AssetService'
import { AssetsService } from './AssetsService'
import { CategoryService } from './CategoryService'
import { ChecklistService } from './ChecklistService'
import { CommentService } from './CommentService'
import { ComplianceService } from './ComplianceService'
import { DWLService } from './DWLService'
import { EscalationService } from './EscalationService'
import { FormService } from './FormService'
import { InstructionService } from './InstructionService'
import { IotService } from './IotService'
import { ConstantService } from './legacy/ConstantService'
import { MeterReadingService } from './legacy/MeterReadingService'
import { PublicFileUploadService } from './legacy/PublicFileUploadService'
import { LocationService } from './LocationService'
import { openNewTab } from './windowRequests'
import { PMService } from './PMService'
import { PPMIotService } from './PPMIotService'
import { uploadPublicFile } from './publicUpload'
import { ReportService } from './ReportService'
import { SequenceService } from './SequenceService'
import { SiteService } from './SiteService'
import { signInOnSite } from './testing/signInOnSite'
import { VendorService } from './VendorService'
import { WorkOrderService } from './WorkOrderService'

const SESSION = 'api-token=demo-token-1&user-id=1'
const LIST_QUERY = { breakdown1: false, breakdown2: false, page_no: 1 }
const conf = { type: 'dg', api: { get: 'logs', post: 'log', put: 'log', delete: 'log' } }
const report = { name: 'Daily', type: 'DSR' }
const anyTime = expect.any(Number)

// prettier-ignore
const CALLS: [call: () => Promise<unknown>, sent: string, body?: unknown][] = [
  [() => WorkOrderService.getWoByFilter({ ...LIST_QUERY, Status: '', flag_delay: false, isSelf: false }), 'GET ppm/v3/workorder/filter?breakdown1=false&breakdown2=false&page_no=1&site_id=12'],
  [() => WorkOrderService.getWoStatCount({ breakdown: true, Status: 'OPEN', seq_str: 'a&b#', isSelf: true, from: '2026-03-01', to: '2026-03-02' }), 'GET ppm/v3/workorder/stats?breakdown=true&seq_str=a%26b%23&from=2026-03-01%2000%3A00%3A00&to=2026-03-02%2023%3A59%3A59&user_id=1&site_id=12'],
  [() => WorkOrderService.updateWorkOrder({ uuid: 'w', approved_by: null, instruction: [] }), 'PUT ppm/v3/workorder', { uuid: 'w', approved_by: null, site_uuid, updated_by: 1 }],
  [() => WorkOrderService.deleteWorkOrder({ uuid: 'w', Name: 'Whole' } as { uuid: string }), 'DELETE ppm/v3/workorder', { uuid: 'w' }],
  [() => PMService.getPMBySite({ name: '', frequency: 'Daily' }), 'GET ppm/v3/pm?frequency=Daily&asset_opt=1&asset_opt=1&pm_category_opt=1&site_id=12'],
  [() => PMService.createWoFromPm({ _ID: 7 }), 'POST ppm/v3/action/createwofrompm', { uuid: 7 }],
  [() => InstructionService.createInstructionWithWo({ wo_uuid: 'w', title: 'T', type: 'text' }), 'POST ppm/v3/inst', { wo_uuid: 'w', title: 'T', type: 'text', ref_uuid: 'w', ref_type: 'WO' }],
  [() => CommentService.get({ ref_uuid: 'w', type: 'WO', tag: '' }), 'GET ppm/v3/comments?ref_uuid=w&type=WO&order=desc&page_no=1&per_page=5'],
  [() => EscalationService.addEscalation({ Name: 'E', type: 'PM' }), 'POST ppm/v3/escalation', { Name: 'E', type: 'PM', site_id: 12, site_uuid, created_by: 1, updated_by: 1, created_at: anyTime, updated_at: anyTime }],
  [() => CategoryService.updateCategory({ uuid: 'c', created_by: 9 }), 'PUT ppm/v3/category', { uuid: 'c', created_by: 9, updated_by: 1, site_id: 12, site_uuid }],
  [() => CategoryService.associateCategoryToWO({ wo_uuid: 'w', category_uuid: 'c' }), `POST ppm/v3/ppmcategory/assign/wo?site_uuid=${site_uuid}`, { wo_uuid: 'w', category_uuid: 'c' }],
  [() => ChecklistService.getChecklists(), `GET ppm/v3/checklist?site_id=${site_uuid}`],
  [() => ChecklistService.getChecklists({ site_id: CEDAR_UUID }), `GET ppm/v3/checklist?site_id=${CEDAR_UUID}`],
  [() => LocationService.getAssets({ uuid: 'l' }), `GET ppm/v3/location/assets?uuid=l&site_id=${site_uuid}`],
  [() => AssetsService.getAllDisplayAssets({ category_uuid: 'c', name: 'pump' }), 'GET ppm/v3/asset/search/display?category_uuid=c&site_id=12'],
  [() => AssetsService.deleteAsset({ uuid: 'a', _custom_field_config: { 4: {} } }), 'PUT ppm/v3/asset', { uuid: 'a', _custom_field_config: '{"4":{}}', flag_deleted: true, site_uuid }],
  [() => VendorService.getVendorBySite({ per_page: 20 }), `GET ppm/v3/vendor?get_all=true&site_uuid=${site_uuid}`],
  [() => SequenceService.createSequence({ site_id: 27 as SiteId, type: 'PO', initial: 'P' }), 'PUT ppm/site/27/createsequence', { site_id: 27, type: 'PO', initial: 'P' }],
  [() => FormService.getFormsByIds({ form_ids: [4, 5] }), 'GET form/v1/society/12/getformsbyids?form_ids[]=4&form_ids[]=5'],
  [() => FormService.deleteField({ id: 4 }), 'DELETE form/v2/society/12/field/4'],
  [() => ComplianceService.getComplianceByFilter({ Status: 'ALL', str: '', page_no: 2 }), 'GET ppm/v3/compliance/filter?page_no=2&site_id=12'],
  [() => AMCService.getAmcByFilter({ status: 'OPEN', from: '2026-03-01', page_no: 1 }), 'GET ppm/v3/amc/filter?status=OPEN&from=2026-03-01&page_no=1&to=null&site_id=12'],
  [() => ReportService.getReports(), `GET main/customreports?${SESSION}`],
  [() => ReportService.saveReport(report), `POST main/customreport?${SESSION}`, report],
  [() => ReportService.saveReport({ ...report, id: 3 }), `PUT main/customreport?${SESSION}`, { ...report, id: 3 }],
  [() => ReportService.deleteReport({ ...report, id: 3 }), `DELETE main/customreport?id=3&${SESSION}`, { ...report, id: 3 }],
  [() => SiteService.setupDemoData(), 'POST ppm/v3/setupdemodata', []],
  [() => DWLService.getAllUsers(), `GET main/users/12?${SESSION}&site-id=12`],
  [() => IotService.addAssetReading({ device: 5, data: { device: 6, Hours: 12, ok: true } }), 'POST iot/iot1/v1/reading', { site: '12', device: '6', created_by: '1', Hours: '12', ok: 'true' }],
  [() => IotService.getLogs({ device: 5, conf, data: { limit: 10 } }), 'GET iot/iot1/v1/logs?site=12&device=5&limit=10'],
  [() => PPMIotService.getData({ type: 'ASSET', fields: [1, 2], from: '2026-03-01 10:15:42' }), 'GET ppm/v1/site/12/iot/data?type=ASSET&fields=1%2C2&from=2026-03-01%2010%3A15%3A00'],
  [() => PPMIotService.deleteDatas({ type: 'ASSET', ids: ['1', '2'] }), 'DELETE ppm/v1/site/12/iot/data?ids=1%2C2&type=ASSET'],
  [() => ConstantService.getAllConstant(), 'GET ppm/v1/society/12/constants?get_all'],
]

test.each(CALLS.map(([call, sent, body]) => ({ call, sent, body })))('$sent', async ({ call, sent, body }) => {
  signInOnSite('admin')
  demo.setReply('.+ *', {})
  const fetch = vi.spyOn(globalThis, 'fetch')
  await call()

  const [address, request] = fetch.mock.calls[0]!
  expect(`${request?.method} ${String(address).replace('/demo/', '')}`).toBe(sent)
  expect(request?.body && JSON.parse(String(request.body))).toEqual(body)
})

test('while the linked sites are unknown, an update does not empty the stored uuid of the site', async () => {
  signInOnSite('admin')
  storedLinkedSites.remove()
  const { uuid } = demo.site.graph.getByName('ASSET', 'Fire pump')
  await AssetsService.updateAsset({ uuid, Make: 'Torrent' })
  expect(demo.getBodies('PUT ppm/v3/asset')).toEqual([{ uuid, Make: 'Torrent' }])
})

test('each request uses the current site, and the record of the caller is not changed', async () => {
  signInOnSite('admin')
  const change = Object.freeze({
    uuid: demo.site.graph.getByName('WORKORDER', 'Descale the chiller').uuid,
    Name: 'New',
  })
  openAddress('vantix/index.html#!/site/27/work-order')
  await WorkOrderService.updateWorkOrder(change)

  const [{ body, headers }] = demo.requests as [(typeof demo.requests)[0]]
  expect(body.site_uuid).toBe(CEDAR_UUID)
  expect(headers['dwl-auth']).toBe('{"api-token":"demo-token-1","user-id":1,"site-id":27}')
  expect(getShownMessages()).toEqual(['success: Work order updated.'])
})

test("the type check does not accept a site's id as its uuid, or the other way round", () => {
  type Sites = Parameters<typeof SiteService.getSiteBySiteId>[0]
  type Categories = Parameters<typeof CategoryService.getItemCategories>[0]
  expectTypeOf({ site_id: 27 as SiteId }).toExtend<Sites>()
  expectTypeOf({ site_uuid: CEDAR_UUID }).toExtend<Categories>()
  expectTypeOf({ site_id: CEDAR_UUID }).not.toExtend<Sites>()
  expectTypeOf({ site_uuid: 27 as SiteId }).not.toExtend<Categories>()
  // The id of a user or the uuid of another record is not accepted either.
  expectTypeOf({ site_id: 1 }).not.toExtend<Sites>()
  expectTypeOf({ site_uuid: 'w' }).not.toExtend<Categories>()
})

test("the person's own work orders are loaded right after sign-in, before the linked sites are stored", async () => {
  signInOnSite('groundstaff')
  storedLinkedSites.remove()
  const { data, metadata } = await WorkOrderService.getWoByFilter({ ...LIST_QUERY, Status: 'OPEN', isSelf: true })
  expect(data?.[0]).toMatchObject({ wo: { Name: 'Weekly check of the fire pump' }, as: { Name: 'Fire pump' } })
  expect(metadata).toMatchObject({ count: 15, total_page: 2 })
})

test('a new window gets the session only for an address of our services, and never a referrer', () => {
  signInOnSite('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  AssetService.exportAll()
  openNewTab('https://elsewhere.example/report')
  expect(open.mock.calls).toEqual([
    [`/demo/ppm/v3/asset/all/export?fields=&site_id=12&${SESSION}&site-id=12`, '_blank', 'noreferrer'],
    ['https://elsewhere.example/report?site_id=12', '_blank', 'noreferrer'],
  ])
})

test('an export of meter readings requests either a page or a period, never both', () => {
  signInOnSite('admin')
  const fields = { asset_id: 1, item_id: 2, page_no: 3, per_page: 4, fromDate: 'a', toDate: 'b' }
  expect(MeterReadingService.getReadingExportUrl({ ...fields, exportType: 1 })).toMatch(/per_page=4&exportType=1&api_t/)
  expect(MeterReadingService.getReadingExportUrl({ ...fields, exportType: 2 })).toMatch(/item_id=2&fromDate=a/)
})

describe('the public upload', () => {
  const UPLOAD = 'POST document/v1/society/12/publicupload'
  const file = (name: string) => new File(['x'], name)

  test.each([
    [{ status: 'success', data: { url: '/a.png' } }, 'success', '/a.png'],
    [{ status: 'success', data: '{"url":"/a.png"}' }, 'success', '/a.png'],
    [{ status: 'success', data: {} }, 'error', undefined],
    [{ status: 'error', data: 'Too large' }, 'error', undefined],
  ])('the reply %j has the status "%s"', async (serviceReply, status, url) => {
    signInOnSite('admin')
    demo.setReply(UPLOAD, serviceReply)
    const reply = await uploadPublicFile(file('a.png'), 'asset')
    expect([reply.status, reply.data?.url]).toEqual([status, url])
    expect(demo.getRequests(UPLOAD)).toMatchObject([
      { query: { 'user-id': '1' }, body: { name: 'a.png', type: 'asset' } },
    ])
  })

  test('the task screens can upload only pictures and PDFs', async () => {
    signInOnSite('admin')
    const choose = (name: string) => ({ files: [file(name)] as unknown as FileList })
    expect(PublicFileUploadService.uploadFile(choose('a.gif'), 'task')).toBe(false)
    expect(await PublicFileUploadService.uploadFile(choose('a.PDF'), 'task')).toMatchObject({ status: 'success' })
    expect(demo.getRequests(UPLOAD)).toHaveLength(1)
  })
})
