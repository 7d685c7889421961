import { spawnSync } from 'node:child_process'
import { findChromium } from './chromium'
import { prepareMachine } from './prepareMachine'

/** Every check that a change must pass, by the names of the scripts in package.json, quickest first. */
const checks = ['types', 'lint', 'build', 'unit']

prepareMachine()
try {
  findChromium()
} catch (error) {
  console.error((error as Error).message)
  process.exit(1)
}

let failed = 0
for (const name of checks) {
  const start = performance.now()
  const { status } = spawnSync('npm', ['run', '--silent', name], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) failed++
  console.log(`${status === 0 ? 'ok' : 'FAILED'}: ${name} (${((performance.now() - start) / 1000).toFixed(1)} s)`)
}
console.log(`checks: ${checks.length - failed} passed, ${failed} failed`)
process.exit(failed === 0 ? 0 : 1)
