import type { Point } from '../../src/basics/geometry/point'
import type { Rect } from '../../src/basics/geometry/rect'
import type { OpenHost } from '../openHost'

/** A mouse or a finger, with the browser's own events. Points are in the host's window. */
export interface Hand {
  press(point: Point): Promise<void>
  move(point: Point): Promise<void>
  release(): Promise<void>
  tap(point: Point): Promise<void>
}

export function mouseOf({ page: { mouse } }: OpenHost): Hand {
  return {
    async press({ x, y }) {
      await mouse.move(x, y)
      await mouse.down()
    },
    move: ({ x, y }) => mouse.move(x, y, { steps: 2 }),
    release: () => mouse.up(),
    tap: ({ x, y }) => mouse.click(x, y),
  }
}

export async function fingerOf({ page }: OpenHost): Promise<Hand & { cancel(): Promise<void> }> {
  const session = await page.context().newCDPSession(page)
  const touch = async (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...touchPoints: Point[]) =>
    void (await session.send('Input.dispatchTouchEvent', { type, touchPoints }))
  return {
    press: point => touch('touchStart', point),
    move: point => touch('touchMove', point),
    release: () => touch('touchEnd'),
    // Sent together: on a busy machine the wait for an answer would make a long press of it.
    tap: async point => void (await Promise.all([touch('touchStart', point), touch('touchEnd')])),
    cancel: () => touch('touchCancel'),
  }
}

export const viewOf = (host: OpenHost, id: string) => host.editor().locator(`.sheet.active [data-view-id="${id}"]`)

/** Waits until the view shows and has come to rest. */
export async function boundsOfView(host: OpenHost, id: string): Promise<Rect> {
  const view = viewOf(host, id).first()
  await view.waitFor({ state: 'attached', timeout: 15_000 })
  for (let former = ''; ; ) {
    const bounds = await view.boundingBox()
    if (bounds && JSON.stringify(bounds) === former) return bounds
    former = JSON.stringify(bounds)
    await host.page.evaluate(() => new Promise(requestAnimationFrame))
  }
}

/** Errors that the pages log or throw from now on. */
export function collectErrors({ page }: Pick<OpenHost, 'page'>): readonly string[] {
  const errors: string[] = []
  page.on('console', message => message.type() === 'error' && errors.push(message.text()))
  page.on('pageerror', error => errors.push(error.message))
  return errors
}
