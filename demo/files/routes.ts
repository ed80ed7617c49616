import { httpError, publicHandler, refusal, Reply, success, type Routes, type Site } from '../core/route'
import { nthInCycle } from '../core/sampleHelpers'

declare module '../core/route' {
  interface Site {
    /** Uploaded files by their path below AWS_S3_URL. */
    files: Map<string, Reply>
  }
}

/** Stores an uploaded file, or a picture that was sent as a data URL. Returns its path below AWS_S3_URL. */
export async function storeFile(site: Site, file: File | string): Promise<string> {
  const [, type = '', base64 = ''] = (typeof file === 'string' && /^data:(.*?);base64,(.*)$/s.exec(file)) || []
  const isText = typeof file === 'string'
  const path = `uploads/${site.files.size + 1}/${isText ? 'photo.jpg' : file.name.replace(/[^\w.-]/g, '_')}`
  const content = isText ? Buffer.from(base64, 'base64') : new Uint8Array(await file.arrayBuffer())
  site.files.set(path, new Reply(200, content, isText ? type : file.type))
  return path
}

/** The path of a sample photo below AWS_S3_URL. The demo site draws the picture when it is requested. */
export const getSamplePhotoPath = (caption: string) => `samples/${caption.replace(/\W+/g, '-')}.jpg`

/** The complete URL of a stored file, as the document service returns it. */
export const getFileUrl = (path: string) => `/demo/files/${path}`

export const getSamplePhotoUrl = (caption: string) => getFileUrl(getSamplePhotoPath(caption))

function drawPhoto(name: string): Reply {
  const caption = name.replace(/\.\w+$/, '').replace(/\W+/g, ' ')
  const colour = nthInCycle(['#5b7f8a', '#7b8a5b', '#8a6f5b', '#6a6f94'], caption.length)
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 480"><rect width="640" height="480" fill="${colour}"/>
    <circle cx="500" cy="120" r="48" fill="#fff5"/><path d="M0 480 200 190l150 180 90-90 200 200z" fill="#0003"/>
    <text x="320" y="440" fill="#fff" font-family="sans-serif" font-size="34" text-anchor="middle">${caption}</text></svg>`
  return new Reply(200, svg, 'image/svg+xml')
}

export const fileRoutes: Routes = {
  'POST document/v1/society/:id/publicupload': async ({ body }, site) => {
    if (!body.file) return refusal('The file is missing.')
    return success({ name: body.name, type: body.type, url: getFileUrl(await storeFile(site, body.file)) })
  },
  'GET files/samples/:name': publicHandler(({ params }) => drawPhoto(params.name!)),
  'GET files/uploads/*': publicHandler(
    ({ params }, site) => site.files.get(`uploads/${params.rest}`) ?? httpError(404),
  ),
}
