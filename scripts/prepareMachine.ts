import { spawnSync } from 'node:child_process'
import { installedChromium } from './chromium'
import { findOnPath, packageOfProgram } from './outsidePrograms'

/** The fonts that the tests' texts fall back to, each with the Debian package that brings it. */
const packageOfFont = {
  'Liberation Sans': 'fonts-liberation',
  'Noto Sans Arabic': 'fonts-noto-core',
  'Noto Sans CJK': 'fonts-noto-cjk',
  'Noto Color Emoji': 'fonts-noto-color-emoji',
}

/** Gets what the tests need and the machine lacks, as far as it may, and says what it does. */
export function prepareMachine(): void {
  if (process.getuid?.() === 0 && findOnPath('apt-get')) installDebianPackages(missingPackages())
  if (!installedChromium()) run('npx', 'playwright', 'install', 'chromium')
}

function missingPackages(): string[] {
  const fonts = spawnSync('fc-list', [':', 'family'], { encoding: 'utf8' }).stdout ?? ''
  const missing = [
    ...Object.entries(packageOfProgram).filter(([program]) => !findOnPath(program)),
    ...Object.entries(packageOfFont).filter(([font]) => !fonts.includes(font)),
  ].map(([, name]) => name)
  if (!findOnPath('fc-list')) missing.push('fontconfig')
  if (!installedChromium()) missing.push('chromium')
  return [...new Set(missing)]
}

function installDebianPackages(packages: readonly string[]): void {
  if (packages.length === 0) return
  run('apt-get', 'update', '-q')
  run('apt-get', 'install', '-qy', '--no-install-recommends', ...packages)
}

/** A failure is only told: what then is missing, the tests name themselves. */
function run(program: string, ...values: readonly string[]): void {
  console.log(`The tests need more than this machine has: ${[program, ...values].join(' ')}`)
  const { status } = spawnSync(program, values, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
  if (status !== 0) console.error(`${program} failed.`)
}
