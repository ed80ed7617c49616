import { expect, test, vi } from 'vitest'
import { demo, signIn, getShownMessages } from '../testing/harness'
import { downloadCsv, JSONToCSV, createRecordsCsv, createTableCsv } from './csv'
import { download } from './download'
import { FileUpload } from './FileUpload'
import { tableToExcel } from './tableToExcel'

const createFile = (name: string) => new File(['x'], name)

test('CSV keeps every row, and a quote or a line break cannot end a field', () => {
  expect(
    createTableCsv([
      ['Unit', 'Summary'],
      ['A-1', ' A "bad"\nleak '],
    ]),
  ).toBe('"Unit","Summary"\n"A-1","A ""bad"" leak"\n')
  expect(createRecordsCsv([{ size: '2" pipe', note: null }], 'STOCK', true)).toBe(
    'STOCK\r\n\nsize,note\r\n"2"" pipe",""\r\n',
  )
  JSONToCSV('[]', '', false)
  expect(getShownMessages()).toEqual(['error: Invalid data'])
})

test("the name of a workbook's sheet can contain any script, and is escaped", () => {
  document.body.innerHTML = '<table id="dues"><tbody><tr><td>₹ 5</td></tr></tbody></table>'
  const [, base64 = ''] = tableToExcel('#dues', 'बकाया <A>').split('data:application/vnd.ms-excel;base64,')
  expect(Buffer.from(base64, 'base64').toString()).toMatch(/<x:Name>बकाया &lt;A&gt;<\/x:Name>.*<td>₹ 5<\/td>/)
})

test('a workbook keeps numbers such as "000123" as text', () => {
  const table = document.createElement('table')
  for (const text of ['000123', '412345678901', '4/12', '12E3', '0.50', '1234.50'])
    table.insertRow().insertCell().append(text)
  const [, base64 = ''] = tableToExcel(table, 'Payments').split(',')
  const texts = [...atob(base64).matchAll(/<td style="mso-number-format:'\\@'">([^<]*)/g)].map(([, text]) => text)
  expect(texts).toEqual(['000123', '412345678901', '4/12', '12E3'])
})

test.each([
  ['=1+1', "'=1+1"],
  ['@SUM(A1)', "'@SUM(A1)"],
  ['-2+3', "'-2+3"],
  ['+cmd|x', "'+cmd|x"],
  ['\t=1', "'\t=1"],
  ['-1234.50', '-1234.50'],
  ['+91 98000 00002', '+91 98000 00002'],
  ['-', '-'],
  ['A-1=2', 'A-1=2'],
])('a spreadsheet gets %j as %j', (text, written) => {
  expect(createRecordsCsv([{ [text]: text }], text, true)).toBe(`${written}\r\n\n${written}\r\n"${written}"\r\n`)

  const table = document.createElement('table')
  table.insertRow().insertCell().textContent = text
  expect(atob(tableToExcel(table, 'Dues').split(',')[1]!)).toContain(`<td>${written}</td>`)
  expect(table.textContent).toBe(text)
})

test('a CSV file begins with exactly one UTF-8 mark, and an address that would run a script is not opened', async () => {
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  const createObjectUrl = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:made')
  downloadCsv('a', 'own')
  downloadCsv('\uFEFFa', 'served')
  for (const [file] of createObjectUrl.mock.calls) {
    expect(Buffer.from(await (file as Blob).arrayBuffer()).toString('hex')).toBe('efbbbf61')
  }

  for (const address of [' JavaScript:alert(1)//data:', 'https://files.example/a.pdf']) download(address, 'a.pdf')
  const clickedLinks = click.mock.contexts as HTMLAnchorElement[]
  expect(clickedLinks.slice(2).map(({ href, target }) => [href, target])).toEqual([
    ['https://files.example/a.pdf', '_blank'],
  ])
  expect(getShownMessages()).toEqual(['error: Invalid data'])
})

test.each([
  ['report.PDF', true],
  ['scan.final.jpeg', true],
  ['.pdf', true],
  ['pdf', false],
  ['report..pdf', false],
  ['report.pdf.exe', false],
])('the document %s is sent: %s', async (name, isSent) => {
  signIn('admin')
  demo.setReply('POST document/upload', { status: 'success' })
  const { message } = await FileUpload.docRepoUpload('upload', createFile(name), 'Receipt', 'ACCOUNT')
  expect(demo.requests.map(({ body }) => Object.keys(body))).toEqual(isSent ? [['name', 'type', 'file']] : [])
  expect(message).toBe(isSent ? undefined : 'Only image and document file-types allowed !')
})

test('only the last extension of a spreadsheet counts, and a refused one is not sent', async () => {
  demo.setReply('POST meter/import', { status: 'success' })
  expect(await FileUpload.uploadImportRequest('import', createFile('march.xls.csv'))).toEqual({
    status: 'error',
    message: 'Please select excel file only!',
  })
  await FileUpload.uploadImportRequest('import', createFile('march.v2.xlsx'))
  expect(demo.requests.map(({ body }) => body.file.name)).toEqual(['march.v2.xlsx'])
})

test('file sizes are compared in whole KiB', () => {
  expect([4097 * 1024 - 1, 4097 * 1024].map((size) => FileUpload.validateFileSize({ size }, 4))).toEqual([true, false])
})
