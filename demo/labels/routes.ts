import { LAKEVIEW } from '../accounts/people'
import { htmlPage, htmlReply } from '../core/html'
import { publicHandler, type Routes } from '../core/route'
import type { Graph } from '../maintenance/graph'

const SAMPLES = [
  { label: 'ASSET', mark: 'AS', names: ['Fire pump', 'Diesel generator', 'Lift A', 'Boom barrier'] },
  { label: 'LOCATION', mark: 'LC', names: ['Pump room', 'Tower A', 'Clubhouse'] },
]

/** A label's text, as the maintenance module prints it. */
const labelText = (mark: string, uuid: string) => `/outside/public/-/${LAKEVIEW}=${mark}=${uuid}`

/** Of the samples that are still there under their names, and one that names nothing. */
function sampleLabels(graph: Graph) {
  const known = SAMPLES.flatMap(({ label, mark, names }) =>
    names.flatMap((name) =>
      graph.findAll(label, { Name: name }).map(({ uuid }) => ({ name, text: labelText(mark, uuid) })),
    ),
  )
  return [...known, { name: 'Unknown code', text: labelText('AS', 'scrapped-long-ago') }]
}

async function labelsPage(graph: Graph): Promise<string> {
  // Imported late, since every test starts a demo site and hardly any opens this page.
  const { default: QRCode } = await import('qrcode')
  const figures = sampleLabels(graph).map(async ({ name, text }) => {
    const picture = await QRCode.toDataURL(text, { scale: 6 })
    return `<figure><img src="${picture}" alt="${name}"><figcaption>${name}</figcaption></figure>`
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
  'GET labels': publicHandler(async (_, { graph }) => htmlReply(await labelsPage(graph))),
}
