import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

/** What the tests run beside the browser, each with the Debian package that brings it. */
export const packageOfProgram = {
  xmllint: 'libxml2-utils',
  qpdf: 'qpdf',
  pdftoppm: 'poppler-utils',
  pdfinfo: 'poppler-utils',
  WebKitWebDriver: 'webkit2gtk-driver',
  Xvfb: 'xvfb',
} as const

export type OutsideProgram = keyof typeof packageOfProgram

/** The path of the first of the programs that is on PATH. */
export function findOnPath(...names: readonly string[]): string | null {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return folders.flatMap(folder => names.map(name => join(folder, name))).find(existsSync) ?? null
}

/**
 * For the first line of a test: without one of the programs it is skipped, with the line that installs it. Where the
 * setting `CI` is there, it fails instead.
 */
export function needPrograms(test: { skip(note: string): void }, ...programs: readonly OutsideProgram[]): void {
  const missing = programs.filter(program => !findOnPath(program))
  if (missing.length === 0) return
  const packages = new Set(missing.map(program => packageOfProgram[program]))
  const note = `needs ${missing.join(', ')}: apt-get install ${[...packages].join(' ')}`
  if (process.env.CI) throw new Error(`This test ${note}`)
  test.skip(note)
}
