// Starts the stand-in host: with the built pages, or with their sources when it is given "--sources".
import { fileURLToPath } from 'node:url'
import { startHostServer } from './server/server'

const root = fileURLToPath(new URL('..', import.meta.url))
const folders = { samples: `${root}samples`, maps: `${root}maps` }
const port = Number(process.env.PORT ?? 5321)
const built = !process.argv.includes('--sources')
const host = await startHostServer({ port, built, folders }).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`The port ${port} is taken. Name another one: PORT=${port + 1} npm start`)
  return process.exit(1)
})
console.log(`A sample map is open at ${host.url}`)
