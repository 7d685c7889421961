import { fileURLToPath } from 'node:url'
import { startHostServer } from './server'

const root = fileURLToPath(new URL('..', import.meta.url))
const folders = { samples: `${root}samples`, maps: `${root}maps` }
const host = await startHostServer({ port: Number(process.env.PORT ?? 5321), built: false, folders })
console.log(`A sample map is open at ${host.url}`)
