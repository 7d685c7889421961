import { existsSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { findOnPath } from './outsidePrograms.ts'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'chrome.exe']

/** Where it is installed on systems that don't put it on PATH. */
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

/** The one named in the setting `CHROMIUM`, else an installed one, else Playwright's own download. */
export function installedChromium(): string | null {
  return (
    process.env.CHROMIUM ||
    findOnPath(...names) ||
    ([...usualPlaces, chromium.executablePath()].find(existsSync) ?? null)
  )
}

/** The browser that tests and measurements drive. */
export function findChromium(): string {
  const path = installedChromium()
  if (!path) throw new Error('No Chromium found: `npm test` installs one, or name its path in the setting CHROMIUM.')
  return path
}
