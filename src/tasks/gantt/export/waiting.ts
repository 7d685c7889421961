/** In milliseconds. */
const FONT_LOAD_TIMEOUT = 5000

export function waitForFonts(): Promise<void> {
  return atMost(FONT_LOAD_TIMEOUT, done => (document.fonts ? document.fonts.ready.then(done) : done()))
}

/** Ends with the frames or the milliseconds, whichever come first: a hidden page gets no frames. */
export async function waitFrames(count: number, timeout: number): Promise<void> {
  let frame = 0
  await atMost(timeout, done => {
    const countDown = (left: number) => {
      if (left > 0) frame = requestAnimationFrame(() => countDown(left - 1))
      else done()
    }
    countDown(count)
  })
  cancelAnimationFrame(frame)
}

async function atMost(timeout: number, begin: (done: () => void) => unknown): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  await new Promise<void>(resolve => {
    timer = setTimeout(resolve, timeout)
    begin(() => resolve())
  })
  clearTimeout(timer)
}
