import type { Page } from 'playwright-core'
import type { EquationPage } from '../../src/pages/equation/equationEditor'
import type { NotePage } from '../../src/pages/note/notePage'
import type { Notes } from '../../src/pages/note/notesLibrary'
import type { OpenHost } from '../openHost'

interface Envelope {
  readonly name: string
  readonly param: string
  readonly token?: string
}

/** What a test finds in a side page. */
export type SideWindow = typeof window &
  EquationPage & { readonly NOTE: NotePage; readonly Notes: typeof Notes; readonly sent: Envelope[] }

/** Lets the pages that the browser loads from now on keep what they send to their host. */
export async function keepEvents({ page }: OpenHost): Promise<void> {
  await page.addInitScript(() => {
    const sent: unknown[] = []
    Object.assign(window, { sent, Native: { toNative: (text: string) => sent.push(JSON.parse(text)) } })
  })
}

export const envelopesOf = (page: Page) => page.evaluate(() => (window as SideWindow).sent)

export async function payloadsOf(page: Page, name: string): Promise<Record<string, string>[]> {
  return (await envelopesOf(page)).filter(each => each.name === name).map(({ param }) => JSON.parse(param))
}
