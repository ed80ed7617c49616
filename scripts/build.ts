// npm run build [login] [staff] [admin] [vantix] [others]
import { buildPages, type BuildName } from './buildPages.ts'

const names = process.argv.slice(2) as BuildName[]
await buildPages(names.length ? names : undefined)
