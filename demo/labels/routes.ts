import { LAKEVIEW } from '../accounts/people'
import { htmlPage, htmlReply } from '../core/html'
import { publicHandler, type Routes } from '../core/route'
import type { Graph } from '../maintenance/graph'

const LABELLED_RECORDS = [
  { label: 'ASSET', mark: 'AS', names: ['Fire pump', 'Diesel generator', 'Lift A', 'Boom barrier'] },
  { label: 'LOCATION', mark: 'LC', names: ['Pump room', 'Tower A', 'Clubhouse'] },
]

/** The text in the QR code of a label. It has the same format as the labels that the maintenance module prints. */
const createLabelText = (typeCode: string, uuid: string) => `/outside/public/-/${LAKEVIEW}=${typeCode}=${uuid}`

/** Labels for the sample records that were not deleted or renamed, and one label with an unknown code. */
function createSampleLabels(graph: Graph) {
  const knownLabels = LABELLED_RECORDS.flatMap(({ label, mark, names }) =>
    names.flatMap((name) =>
      graph.findAll(label, { Name: name }).map(({ uuid }) => ({ name, text: createLabelText(mark, uuid) })),
    ),
  )
  return [...knownLabels, { name: 'Unknown code', text: createLabelText('AS', 'scrapped-long-ago') }]
}

async function createLabelsPage(graph: Graph): Promise<string> {
  // Imported only when the page is opened, because every test starts a demo site and hardly any test opens this page.
  const { default: QRCode } = await import('qrcode')
  const figures = createSampleLabels(graph).map(async ({ name, text }) => {
    const imageUrl = await QRCode.toDataURL(text, { scale: 6 })
    return `<figure><img src="${imageUrl}" alt="${name}"><figcaption>${name}</figcaption></figure>`
  })
  return htmlPage(
    'Sample labels',
    `<style>
      body { margin: 2rem; font: 1rem/1.5 system-ui; text-align: center }
      main { display: flex; flex-wrap: wrap; justify-content: center; gap: 3rem; margin-top: 2rem }
      img { width: 15rem }
      figure { margin: 0; font-weight: 600; break-inside: avoid }
    </style>
    <h1>Sample labels</h1>
    <p>Open “Scan Qr” in the technician app on another screen, and hold its camera to one of these.</p>
    <main>${(await Promise.all(figures)).join('')}</main>`,
  )
}

export const labelRoutes: Routes = {
  'GET labels': publicHandler(async (_, { graph }) => htmlReply(await createLabelsPage(graph))),
}
