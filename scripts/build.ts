// npm run build [login] [staff] [admin] [vantix] [stock] [purchase] [others]
import { buildPages, type BuildName } from './buildPages.ts'

const names = process.argv.slice(2) as BuildName[]
await buildPages(names.length ? names : undefined)
