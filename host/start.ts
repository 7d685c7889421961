import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { createServer } from 'vite'
import { startHostServer } from './server'

const root = fileURLToPath(new URL('..', import.meta.url))
const folders = { samples: `${root}samples`, maps: `${root}maps` }
mkdirSync(folders.maps, { recursive: true })

const vite = await createServer({
  root,
  configFile: false,
  appType: 'custom',
  publicDir: false,
  server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  logLevel: 'warn',
})
const port = Number(process.env.PORT ?? 5321)
const host = await startHostServer({ vite, port, built: false, folders })
console.log(`A sample map is open at ${host.url}`)
