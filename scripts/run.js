// Runs a TypeScript file of this repository in Node.js: node scripts/run.js FILE [ARGUMENTS]
import { resolve } from 'node:path'
import { runnerImport } from 'vite'

const [file, ...rest] = process.argv.slice(2)
if (!file) throw new Error('Name the TypeScript file to run.')
process.argv.splice(1, process.argv.length - 1, resolve(file), ...rest)
await runnerImport(resolve(file), {
  configFile: false,
  logLevel: 'error',
  // Its files import each other without their extensions, which Node.js itself doesn't take.
  environments: { inline: { resolve: { noExternal: ['roughjs'] } } },
})
